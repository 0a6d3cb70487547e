#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"

#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {
namespace {

Awaiter<> LockOnceFree(StoryResolver& story, std::function<bool()> isFree) {
  // What was pressed just before may only now open a screen, and the lock would keep that shut for good.
  constexpr double secondsToSettle = 0.5;
  for (bool isTaken = false; !isTaken;) {
    co_await WaitUntil([&] { return !UiBlockController::Instance().IsActive() && isFree(); });
    story.HoldInterface();
    const double end = Engine::Time::Now() + secondsToSettle;
    co_await WaitUntil([&] {
      isTaken = isFree();
      return !isTaken || Engine::Time::Now() >= end;
    });
    if (!isTaken) story.ReleaseInterface();
  }
}

Awaiter<Ref<Engine::Rectangle>> FindElement(std::string id, bool needWait) {
  co_await WaitUntil([&] { return !needWait || UIElementReferencesProvider::TryGetUiReferenceById(id); });
  co_return UIElementReferencesProvider::TryGetUiReferenceById(id);
}

Awaiter<> PutCursor(StoryLineFistViewModel& hand, const CameraObject* camera, Engine::Vector3 position,
                    Vector2 offset) {
  co_await hand.CreateInstanceIfRequiredAsync();
  hand.Hide();
  co_await Engine::NextFrame();
  const Engine::Vector3 seen = camera->WorldToScreenPoint(position, *hand.CursorRect().Parent());
  hand.CursorRect().SetPosition(Vector2{seen.X, seen.Y} + offset);
  hand.Show();
}

Awaiter<> PutFrame(TutorialFrameViewModel& frame, Ref<Engine::Rectangle> target, Ref<Engine::Sprite> mask,
                   Vector2 shift, Vector2 margin) {
  co_await frame.CreateInstanceIfRequiredAsync();
  frame.SetShift(shift);
  frame.SetMargin(margin);
  if (mask) frame.SetMaskSprite(mask.Get());
  // From one outline to the next the shade stays.
  frame.Show();
  // A frame that is hidden forgets its target.
  frame.SetTarget(nullptr);
  frame.SetTarget(target.Get());
}

}  // namespace

Awaiter<> TakePlace(StoryResolver& story, std::function<bool()> isFree) {
  return story.Own(LockOnceFree(story, std::move(isFree)));
}

bool ShowsNoScreen(const StoryResolver& story, PopupTriggerEvent idle) {
  const PopupManager& popups = story.Resolve<PopupManager>();
  return !popups.IsExecutingPopups() && !popups.HasAwaitingPopups({idle}) &&
         story.Resolve<AvailableForPopupViewObserver>().IsAvailableForPopup() &&
         !story.Resolve<IUIFeedbackContext>().GlobalWidgetsFlag.Value();
}

Awaiter<Ref<Engine::Rectangle>> GetReferenceById(StoryResolver& story, std::string uiElementId, bool needWait) {
  return story.Own(FindElement(std::move(uiElementId), needWait));
}

Awaiter<> ShowCursorInWorld(StoryResolver& story, Engine::Vector3 position, Vector2 offset) {
  return story.Own(
      PutCursor(story.Resolve<StoryLineFistViewModel>(), &story.Resolve<CameraObject>(), position, offset));
}

Awaiter<> ShowFrame(StoryResolver& story, Ref<Engine::Rectangle> target, Ref<Engine::Sprite> mask, Vector2 shift,
                    Vector2 margin) {
  return story.Own(PutFrame(story.Resolve<TutorialFrameViewModel>(), target, mask, shift, margin));
}

}  // namespace Zendrik::Game
