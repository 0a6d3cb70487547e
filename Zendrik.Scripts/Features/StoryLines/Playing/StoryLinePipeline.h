#pragma once

#include <deque>
#include <optional>

#include "Zendrik.Scripts/Features/StoryLines/StoryLineViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Popups/StatePopupFilter.h"

namespace Zendrik::Game {

// Plays a step of a story line: changes to the scene of the step, and then runs its commands one after the other. If a
// command fails, the error is logged, and the next command follows.
class StoryLineStepExecutor final : IUISceneStateDependenceFilter {
 public:
  explicit StoryLineStepExecutor(Engine::Scope& scope);
  ~StoryLineStepExecutor() override { Stop(); }

  const StoryLineViewDescription* Playing() const { return _isStarted ? _description.Get() : nullptr; }

  // Throws an InvalidOperationError if another step is still playing.
  void Start(StoryLineViewDescription& description);
  // Starts the next command if the last one is completed. Call this in each frame. Returns false if no step is playing
  // anymore.
  bool CheckTaskExecuting();
  void Stop();
  StoryResolver& Story() { return _story; }
  const StoryResolver& Story() const { return _story; }
  std::string ToString() const;  // for diagnostics, such as "raid_1 at 3 BubbleStoryLine"

 private:
  // Returns false for screens that must not open during the step.
  bool CanHandle(const std::type_info& type) const override;
  Awaiter<> LoadScene(const SceneSelectionData& data);
  void Begin(Awaiter<> task);
  void StartNextCommand();

  CompositeSceneStateDependenceFilter& _filters;
  StoryResolver _story;
  Ref<StoryLineViewDescription> _description;
  std::size_t _startedCommands = 0;
  bool _isStarted = false;
  std::optional<Awaiter<>> _currentTask;
};

// Plays the steps of one story line, in the order in which they have become active.
class StoryLinePipeline {
 public:
  explicit StoryLinePipeline(Engine::Scope& scope) : _executor(scope) {}
  ~StoryLinePipeline() { Dispose(); }

  bool IsActive() const { return !_queue.empty() || _executor.Playing(); }
  bool Has(std::string_view stepId) const;
  std::string ToString() const {
    if (_executor.Playing()) return _executor.ToString();
    return _queue.empty() ? "" : "(waits) " + _queue.front().Id;
  }

  // If there is no StoryLineViewDescription for the step, nothing is played.
  void Enqueue(std::string stepId);
  // See StoryResolver for these.
  bool HasLockedScreen() const { return _executor.Story().HasLockedScreen(); }
  bool WaitsForBoard() const { return _executor.Story().WaitsForBoard; }
  // Returns true if the step explains a button that has been destroyed, for example because its event is over.
  bool HasLostSubject() const { return _executor.Story().Subject && !*_executor.Story().Subject; }
  // Ends the current step, and removes those that wait. If this story line has locked the screen, it is unlocked.
  void Interrupt();
  // Call this in each frame. Returns true if a step is playing or waiting to be played.
  bool Update();
  void Dispose();

 private:
  void Clear();

  struct Queued {
    std::string Id;
    Awaiter<Ref<StoryLineViewDescription>> Content;  // what the step shows; it may still be loading
  };

  StoryLineStepExecutor _executor;
  std::deque<Queued> _queue;
  bool _isDisposed = false;
};

}  // namespace Zendrik::Game
