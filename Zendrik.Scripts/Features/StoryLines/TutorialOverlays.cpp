#include "Zendrik.Scripts/Features/StoryLines/TutorialOverlays.h"

#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Interface/Animations/ViewAnimation.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

// On the root of all that a story shows. By its row it lies over the HUD, and below the menu, windows and popups.
class GivesWay : public Engine::Component {
 public:
  void LateUpdate() override {
    const UiBlockController& lock = UiBlockController::Instance();
    // Under the lock it lies over those, for the guide may speak of a window. What goes then fades where it is.
    const auto* const animation = Owner().Find<ViewAnimationBase>();
    if (!animation || !animation->IsHiding()) SetOverWindows(lock.IsActive());
    // There it would cover popups, too.
    auto& group = *Owner().Find<Engine::CanvasGroup>();
    group.BlocksRaycasts = !_isOverWindows || !lock.IsSuspended;
    group.Alpha = group.BlocksRaycasts ? 1 : 0;
  }
  void OnDisabled() override { SetOverWindows(false); }

 private:
  void SetOverWindows(bool isOver) {
    constexpr int height = 440;
    if (std::exchange(_isOverWindows, isOver) == isOver) return;
    Owner().Find<Engine::Canvas>()->SortingOrder += isOver ? height : -height;
  }

  bool _isOverWindows = false;
};

const Register<GivesWay> classes;
const Services<TutorialFadeViewModel, TutorialFrameViewModel, StoryLineFistViewModel> services;

void SetUnlessNear(Vector2ReactivePropertyAsset& property, Engine::Vector2 value) {
  const Engine::Vector2 change = value - property.Value();
  if (change.X * change.X + change.Y * change.Y >= 1e-10f) property.SetValue(value);
}

}  // namespace

void TutorialFrameViewModel::SetTarget(Engine::Rectangle* target) {
  if (Model().Target.Value().Get() != target) Model().Target.SetValue(target);
}

void TutorialFrameViewModel::SetMaskSprite(Engine::Sprite* sprite) {
  if (Model().MaskSprite.Value().Get() != sprite) Model().MaskSprite.SetValue(sprite);
}

void TutorialFrameViewModel::SetShift(Engine::Vector2 shift) {
  SetUnlessNear(Model().Shift, shift);
}

void TutorialFrameViewModel::SetMargin(Engine::Vector2 margin) {
  SetUnlessNear(Model().Margin, margin);
}

}  // namespace Zendrik::Game
