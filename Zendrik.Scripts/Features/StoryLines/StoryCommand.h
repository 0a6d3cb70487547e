#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Framework/Promises/Awaiter.h"

// What a step of a story is made of. The commands are in Commands/, and only content names them.
namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

using Framework::Awaiter;

class ActualResolverProvider;

// What the commands of one story line work with.
class StoryResolver {
 public:
  StoryResolver(Engine::Scope& session, ActualResolverProvider& actual) : _session(session), _actual(actual) {}

  // How many steps the line has played in this session.
  int CompletedSteps = 0;
  // Set by a command that finds that the rest of its step waits for what will not come.
  bool SkipsRestOfStep = false;
  // Its step goes on once the board is free. Until then it holds up nothing that the player does elsewhere.
  bool WaitsForBoard = false;
  // What the step is about, until that is pressed. Where it goes with its event, the step begins anew.
  std::optional<Engine::Ref<Engine::Rectangle>> Subject;

  // From the scope of the present game state. What that scope has itself must not be kept over a wait.
  template <class T>
  T& Resolve() const {
    return CurrentScope().Resolve<T>();
  }
  template <class T>
  T* TryResolve() const {
    return CurrentScope().TryResolve<T>();
  }
  Shared::IUser& User() const;
  // One that is refused changes nothing, and is not reported.
  void Make(std::string_view actionId) const;

  // The lock of the interface. The back key still closes popups, unless it is held as well. It outlasts the step.
  void HoldInterface(bool withBackKey = true);
  void ReleaseInterface();
  bool HoldsInterface() const { return _holdsInterface; }
  // For a line that is cut short: if the lock is its own, that goes, and all that it shows.
  void LetGo();

  // Leaves an element usable under the lock, until the step ends at the latest.
  void Exclude(const std::string& id);
  void Include(const std::string& id);

  // The work ends with the step. Every coroutine that a command calls goes through here.
  template <class T>
  Awaiter<T> Own(Awaiter<T> work) {
    return _work.Own(std::move(work));
  }
  void EndStep();

 private:
  Engine::Scope& CurrentScope() const;

  Engine::Scope& _session;
  ActualResolverProvider& _actual;
  std::vector<std::string> _exclusions;
  bool _holdsInterface = false;
  Framework::Tasks _work;
};

// Looks at once, and then in every frame.
Awaiter<> WaitUntil(std::function<bool()> condition);

enum class CommandState { NotStarted, Waiting, Executing, Completed };

// One thing that a step does. All steps that list it share it.
class StoryLineCommandScriptable : public Engine::DataAsset {
 public:
  // Of its latest run. One that has failed stays Executing.
  CommandState State() const { return _state; }
  Awaiter<> Execute(StoryResolver& story) { return story.Own(Run(story)); }

 protected:
  virtual Awaiter<> ExecuteInternal(StoryResolver& story) = 0;
  // Where two lines run it at once, the first to end ends both.
  virtual bool EndsWithOtherRuns() const { return true; }

 private:
  Awaiter<> Run(StoryResolver& story);

  CommandState _state = CommandState::NotStarted;
};

// One that has nothing to wait for.
class InstantStoryCommand : public StoryLineCommandScriptable {
 protected:
  virtual void Do(StoryResolver& story) = 0;

 private:
  Awaiter<> ExecuteInternal(StoryResolver& story) final;
};

}  // namespace Zendrik::Game
