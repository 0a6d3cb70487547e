#pragma once

#include <deque>
#include <optional>

#include "Zendrik.Scripts/Features/StoryLines/StoryLineViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Popups/StatePopupFilter.h"

namespace Zendrik::Game {

// Plays one step at a time: brings its scene, then runs its commands one after the other. One that fails is reported,
// and the next follows.
class StoryLineStepExecutor final : IUISceneStateDependenceFilter {
 public:
  explicit StoryLineStepExecutor(Engine::Scope& scope);
  ~StoryLineStepExecutor() override { Stop(); }

  // Null between steps.
  const StoryLineViewDescription* Playing() const { return _isStarted ? _description.Get() : nullptr; }

  // Throws while another one plays.
  void Start(StoryLineViewDescription& description);
  // Goes on as far as it can now; false once the step is over.
  bool CheckTaskExecuting();
  // Ends the command that runs, too.
  void Stop();
  StoryResolver& Story() { return _story; }
  const StoryResolver& Story() const { return _story; }
  // The step and its command, for diagnostics.
  std::string ToString() const;

 private:
  bool CanHandle(const std::type_info& type) const override;
  Awaiter<> LoadScene(const SceneSelectionData& data);
  void Begin(Awaiter<> task);

  CompositeSceneStateDependenceFilter& _filters;
  StoryResolver _story;
  Ref<StoryLineViewDescription> _description;
  std::size_t _step = 0;  // the commands that have been started
  bool _isStarted = false;
  std::optional<Awaiter<>> _currentTask;
};

// The steps of one story line, in the order in which they have become active.
class StoryLinePipeline {
 public:
  explicit StoryLinePipeline(Engine::Scope& scope) : _executor(scope) {}
  ~StoryLinePipeline() { Dispose(); }

  // A step plays, or waits to.
  bool IsActive() const { return !_queue.empty() || _executor.Playing(); }
  bool Has(std::string_view stepId) const;
  std::string ToString() const {
    return _executor.Playing() ? _executor.ToString() : _queue.empty() ? "" : "(waits) " + _queue.front().Id;
  }

  // A step without a look plays nothing.
  void Enqueue(std::string stepId);
  bool HoldsInterface() const { return _executor.Story().HoldsInterface(); }
  bool WaitsForBoard() const { return _executor.Story().WaitsForBoard; }
  bool HasLostSubject() const { return _executor.Story().Subject && !*_executor.Story().Subject; }
  // Gives up all that plays or waits, and its hold on the interface.
  void Interrupt();
  // Whether it is busy.
  bool Update();
  void Dispose();

 private:
  void Clear();

  struct Queued {
    std::string Id;
    Awaiter<Ref<StoryLineViewDescription>> Look;
  };

  StoryLineStepExecutor _executor;
  std::deque<Queued> _queue;
  bool _isDisposed = false;
};

}  // namespace Zendrik::Game
