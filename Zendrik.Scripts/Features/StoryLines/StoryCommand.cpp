#include "Zendrik.Scripts/Features/StoryLines/StoryCommand.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/StoryLines/Bubble.h"
#include "Zendrik.Scripts/Features/StoryLines/TutorialOverlays.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Running/SessionSteps.h"

namespace Zendrik::Game {

Engine::Scope& StoryResolver::CurrentScope() const {
  Engine::Scope* const scope = _actual.ActualResolver();
  return scope ? *scope : _session;
}

Shared::IUser& StoryResolver::User() const {
  return _session.Resolve<Shared::IUser>();
}

void StoryResolver::Make(std::string_view actionId) const {
  User().Metadata().Actions.Get(actionId).Make(User());
}

void StoryResolver::LockScreen(bool withBackKey) {
  _hasLockedScreen = true;
  UiBlockController::Instance().BlockUi();
  if (withBackKey) BackButtonController::BlockBackButton = true;
}

void StoryResolver::UnlockScreen() {
  _hasLockedScreen = false;
  UiBlockController::Instance().UnlockUi();
  BackButtonController::BlockBackButton = false;
}

void StoryResolver::LetGo() {
  if (!_hasLockedScreen) return;  // what is on the screen may belong to another story line, so it stays
  UnlockScreen();
  _session.Resolve<StoryLineBubbleViewModel>().Hide();
  _session.Resolve<StoryLineFistViewModel>().Hide();
  _session.Resolve<TutorialFrameViewModel>().Hide();
  _session.Resolve<TutorialFadeViewModel>().Hide();
}

void StoryResolver::Exclude(const std::string& id) {
  UiBlockController::Instance().AddExclusionObject(id);
  _exclusions.push_back(id);
}

void StoryResolver::Include(const std::string& id) {
  UiBlockController::Instance().RemoveExclusionObject(id);
  std::erase(_exclusions, id);
}

void StoryResolver::EndStep() {
  _work.Stop();
  SkipsRestOfStep = false;
  Subject.reset();  // the element that the step has explained

  // The step has let the player press these elements in spite of the lock. Those of other story lines stay as they are.
  const std::vector<std::string> exclusions = std::exchange(_exclusions, {});
  for (const std::string& id : exclusions) UiBlockController::Instance().RemoveExclusionObject(id);
}

Awaiter<> WaitUntil(std::function<bool()> condition) {
  return condition() ? Framework::ToAsync() : Engine::Until(std::move(condition));
}

Awaiter<> StoryLineCommandScriptable::Run(StoryResolver& story) {
  _state = CommandState::Executing;
  const Awaiter<> work = story.RunDuringStep(ExecuteInternal(story));

  // Two story lines may run the same command at the same time, for example to wait until a screen opens. When one of
  // them has completed the command, the other one goes on too. Work that was stopped from outside is abandoned: it will
  // never be completed.
  co_await WaitUntil([&] { return work.IsCompleted() || work.IsAbandoned() || HasOtherStoryCompletedIt(); });

  if (work.IsCompleted()) {
    work.GetResult();  // throws the error if the command has failed
  } else {
    Forget(work);  // the story line goes on without waiting for the rest of the work
  }
  _state = CommandState::Completed;  // in each of these cases, the next command can begin
}

// Two story lines may run this command at the same time.
bool StoryLineCommandScriptable::HasOtherStoryCompletedIt() const {
  const bool isCompleted = _state != CommandState::Executing;  // both story lines share this object, and its state
  return isCompleted && EndsWithOtherRuns();
}

Awaiter<> InstantStoryCommand::ExecuteInternal(StoryResolver& story) {
  Do(story);
  return Framework::ToAsync();
}

}  // namespace Zendrik::Game
