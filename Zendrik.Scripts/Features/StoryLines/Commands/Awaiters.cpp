#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"

#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {
namespace {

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
  hand.PointAt(Vector2{seen.X, seen.Y} + offset);
  hand.Show();
}

Awaiter<> PutFrame(TutorialFrameViewModel& frame, Ref<Engine::Rectangle> target, Ref<Engine::Sprite> mask,
                   Vector2 shift, Vector2 margin) {
  co_await frame.CreateInstanceIfRequiredAsync();
  frame.Hide();
  frame.SetShift(shift);
  frame.SetMargin(margin);
  if (mask) frame.SetMaskSprite(mask.Get());
  frame.Show();
  // A frame that is hidden forgets its target.
  frame.SetTarget(nullptr);
  frame.SetTarget(target.Get());
}

}  // namespace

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
