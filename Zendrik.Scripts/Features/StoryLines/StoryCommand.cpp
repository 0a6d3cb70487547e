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

void StoryResolver::HoldInterface(bool withBackKey) {
  _holdsInterface = true;
  UiBlockController::Instance().BlockUi();
  if (withBackKey) BackButtonController::BlockBackButton = true;
}

void StoryResolver::ReleaseInterface() {
  _holdsInterface = false;
  UiBlockController::Instance().UnlockUi();
  BackButtonController::BlockBackButton = false;
}

void StoryResolver::LetGo() {
  if (!_holdsInterface) return;
  ReleaseInterface();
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
  Subject.reset();
  // Those of other lines stay.
  for (const std::string& id : std::exchange(_exclusions, {})) UiBlockController::Instance().RemoveExclusionObject(id);
}

Awaiter<> WaitUntil(std::function<bool()> condition) {
  return condition() ? Framework::ToAsync() : Engine::Until(std::move(condition));
}

Awaiter<> StoryLineCommandScriptable::Run(StoryResolver& story) {
  _state = CommandState::Executing;
  const Awaiter<> work = story.Own(ExecuteInternal(story));
  co_await WaitUntil([&] {
    return work.IsCompleted() || work.IsAbandoned() || (EndsWithOtherRuns() && _state != CommandState::Executing);
  });
  work.IsCompleted() ? work.GetResult() : Forget(work);
  _state = CommandState::Completed;
}

Awaiter<> InstantStoryCommand::ExecuteInternal(StoryResolver& story) {
  Do(story);
  return Framework::ToAsync();
}

}  // namespace Zendrik::Game
