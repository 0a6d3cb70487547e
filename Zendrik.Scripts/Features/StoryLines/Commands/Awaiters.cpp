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
  constexpr double secondsToSettle = 0.5;
  story.LetGo();  // if the step has taken a place before, it would wait for its own lock and speech bubble
  while (true) {
    co_await WaitUntil([&] { return !UiBlockController::Instance().IsActive() && isFree(); });
    story.LockScreen();

    // Just before the lock, the player may have pressed a button whose screen opens only now. Under the lock, they
    // couldn't close this screen.
    bool isStillFree = true;
    const double end = Engine::Time::Now() + secondsToSettle;
    co_await WaitUntil([&] {
      isStillFree = isFree();
      return !isStillFree || Engine::Time::Now() >= end;
    });
    if (isStillFree) co_return;
    story.UnlockScreen();  // let the player close the screen, and begin again
  }
}

Awaiter<Ref<Engine::Rectangle>> FindElement(std::string id, bool needWait) {
  if (needWait) co_await WaitUntil([&] { return UIElementReferencesProvider::TryGetUiReferenceById(id); });
  co_return UIElementReferencesProvider::TryGetUiReferenceById(id);
}

// The cursor is the hand of the tutorial. It disappears at its old place before it appears at the new one.
Awaiter<> PutCursor(StoryLineFistViewModel& hand, const CameraObject* camera, Engine::Vector3 position,
                    Vector2 offset) {
  co_await hand.CreateInstanceIfRequiredAsync();
  hand.Hide();
  co_await Engine::NextFrame();

  const Engine::Vector3 onScreen = camera->WorldToScreenPoint(position, *hand.CursorRect().Parent());
  hand.CursorRect().SetPosition(Vector2{onScreen.X, onScreen.Y} + offset);
  hand.Show();
}

// `mask` is the shape of the frame.
Awaiter<> PutFrame(TutorialFrameViewModel& frame, Ref<Engine::Rectangle> target, Ref<Engine::Sprite> mask,
                   Vector2 shift, Vector2 margin) {
  co_await frame.CreateInstanceIfRequiredAsync();
  frame.SetShift(shift);
  frame.SetMargin(margin);
  if (mask) frame.SetMaskSprite(mask.Get());

  // A frame that is still shown around another target must not be hidden first, or the shade around it would flicker.
  frame.Show();

  // While the frame was hidden, the view has forgotten its target, but SetTarget does nothing if it gets the same
  // target as last time.
  frame.SetTarget(nullptr);
  frame.SetTarget(target.Get());
}

}  // namespace

Awaiter<> TakePlace(StoryResolver& story, std::function<bool()> isFree) {
  return story.RunDuringStep(LockOnceFree(story, std::move(isFree)));
}

// `idle` is PathIdle for popups that open when nothing happens on the board, and BuilderIdle for those of the base.
bool ShowsNoScreen(const StoryResolver& story, PopupTriggerEvent idle) {
  const PopupManager& popups = story.Resolve<PopupManager>();
  const bool hasPopups = popups.IsExecutingPopups() || popups.HasAwaitingPopups({idle});
  return !hasPopups && story.Resolve<AvailableForPopupViewObserver>().IsAvailableForPopup() &&
         !story.Resolve<IUIFeedbackContext>().GlobalWidgetsFlag.Value();
}

Awaiter<Ref<Engine::Rectangle>> GetReferenceById(StoryResolver& story, std::string uiElementId, bool needWait) {
  return story.RunDuringStep(FindElement(std::move(uiElementId), needWait));
}

Awaiter<> ShowCursorInWorld(StoryResolver& story, Engine::Vector3 position, Vector2 offset) {
  return story.RunDuringStep(
      PutCursor(story.Resolve<StoryLineFistViewModel>(), &story.Resolve<CameraObject>(), position, offset));
}

Awaiter<> ShowFrame(StoryResolver& story, Ref<Engine::Rectangle> target, Ref<Engine::Sprite> mask, Vector2 shift,
                    Vector2 margin) {
  return story.RunDuringStep(PutFrame(story.Resolve<TutorialFrameViewModel>(), target, mask, shift, margin));
}

}  // namespace Zendrik::Game
