#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Framework/Promises/Awaiter.h"

// A story line, such as the tutorial, consists of steps, and a step consists of commands. For example, one command
// opens a speech bubble, and the next waits for a tap on a button. The commands are classes in Commands/, and JSON
// files list the commands of each step.
namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

using Framework::Awaiter;

class ActualResolverProvider;

// Everything that the commands of a story line need. Each story line has its own StoryResolver.
class StoryResolver {
 public:
  StoryResolver(Engine::Scope& session, ActualResolverProvider& actual) : _session(session), _actual(actual) {}

  // How many steps have ended since this object was created.
  int CompletedSteps = 0;
  // A command sets this to true if the other commands of its step would wait for something that won't happen anymore.
  // The step ends then.
  bool SkipsRestOfStep = false;
  // A command sets this to true while it waits for a quiet moment on the board. Meanwhile, the player can still do
  // everything else, such as build in the base.
  bool WaitsForBoard = false;
  // The element of the screen that the step explains. If it is destroyed before the player has pressed it, for example
  // because its event is over, the step begins again.
  std::optional<Engine::Ref<Engine::Rectangle>> Subject;

  // Returns a service of the current game state, such as the board. If the state has no such service, returns that of
  // the session. The services of a game state may be destroyed when the player leaves it, so don't use them after
  // a co_await.
  template <class T>
  T& Resolve() const {
    return CurrentScope().Resolve<T>();
  }
  template <class T>
  T* TryResolve() const {
    return CurrentScope().TryResolve<T>();
  }
  Shared::IUser& User() const;
  // Carries out an action of the player. If the action isn't allowed now, nothing happens, and no error is reported.
  void Make(std::string_view actionId) const;

  // Locks the whole screen: the player can then press only the elements that Exclude has named. The back key is locked
  // too, unless `withBackKey` is false: then it still closes popups. The lock stays until UnlockScreen, also during the
  // next step if there is one.
  void LockScreen(bool withBackKey = true);
  void UnlockScreen();
  bool HasLockedScreen() const { return _hasLockedScreen; }
  // If this story line has locked the screen, unlocks it, and hides the bubble, the hand, the frame and the shade.
  void LetGo();

  // Lets the player press the element with this id in spite of the lock, until Include is called or the step ends.
  void Exclude(const std::string& id);
  void Include(const std::string& id);

  // Runs a coroutine, and stops it if the step ends before. If a command calls a coroutine that uses the story or a
  // service, this has to go through here.
  template <class T>
  Awaiter<T> RunDuringStep(Awaiter<T> work) {
    return _work.Own(std::move(work));
  }
  // Stops everything that the commands of the step have started.
  void EndStep();

 private:
  Engine::Scope& CurrentScope() const;

  Engine::Scope& _session;
  ActualResolverProvider& _actual;
  std::vector<std::string> _exclusions;  // ids of the elements that can be pressed in spite of the lock
  bool _hasLockedScreen = false;         // this story line has locked the screen
  Framework::Tasks _work;
};

// The condition is checked at once, and then in every frame.
Awaiter<> WaitUntil(std::function<bool()> condition);

enum class CommandState { NotStarted, Waiting, Executing, Completed };

// If several steps list the same command, they share one object, which is described in a JSON file.
class StoryLineCommandScriptable : public Engine::DataAsset {
 public:
  CommandState State() const { return _state; }  // of the latest run
  Awaiter<> Execute(StoryResolver& story) { return story.RunDuringStep(Run(story)); }

 protected:
  // The next command begins when the returned task is completed.
  virtual Awaiter<> ExecuteInternal(StoryResolver& story) = 0;
  // Two story lines may run the same command at the same time. If this returns true, both runs end as soon as the first
  // one is completed.
  virtual bool EndsWithOtherRuns() const { return true; }

 private:
  Awaiter<> Run(StoryResolver& story);
  bool HasOtherStoryCompletedIt() const;

  CommandState _state = CommandState::NotStarted;
};

class InstantStoryCommand : public StoryLineCommandScriptable {
 protected:
  virtual void Do(StoryResolver& story) = 0;

 private:
  Awaiter<> ExecuteInternal(StoryResolver& story) final;
};

}  // namespace Zendrik::Game
