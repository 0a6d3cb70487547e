#include "Zendrik.Scripts/Features/StoryLines/TutorialOverlays.h"

#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Interface/Animations/ViewAnimation.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

// Everything that the tutorial shows, such as the speech bubble, has this component. Usually, the bubble lies over the
// HUD, but below windows and popups.
class GivesWay : public Engine::Component {
 public:
  // While the tutorial has locked the screen, what it shows, such as the speech bubble, lies over all windows, because
  // it may be explaining one of them. But if a popup comes up by itself, the bubble is hidden, so that the player can
  // see and close the popup.
  void LateUpdate() override {
    const UiBlockController& lock = UiBlockController::Instance();
    const bool isScreenLocked = lock.IsActive();
    const bool isPopupShown = lock.IsSuspended;  // StoryLineController sets this while a popup is open

    if (!IsFadingOut()) SetOverWindows(isScreenLocked);  // a bubble that is fading out stays where it is
    const bool wouldCoverPopup = _isOverWindows && isPopupShown;
    SetVisible(!wouldCoverPopup);
  }
  void OnDisabled() override { SetOverWindows(false); }

 private:
  bool IsFadingOut() const {
    const auto* const animation = Owner().Find<ViewAnimationBase>();
    return animation && animation->IsHiding();
  }

  void SetVisible(bool isVisible) const {
    auto& group = *Owner().Find<Engine::CanvasGroup>();
    group.BlocksRaycasts = isVisible;
    group.Alpha = isVisible ? 1 : 0;
  }

  void SetOverWindows(bool isOver) {
    constexpr int heightOfWindows = 440;
    if (_isOverWindows == isOver) return;
    _isOverWindows = isOver;
    Owner().Find<Engine::Canvas>()->SortingOrder += isOver ? heightOfWindows : -heightOfWindows;
  }

  bool _isOverWindows = false;
};

const Register<GivesWay> classes;
const Services<TutorialFadeViewModel, TutorialFrameViewModel, StoryLineFistViewModel> services;

// Each new value would make the frame of the tutorial be laid out again.
void SetUnlessNear(Vector2ReactivePropertyAsset& property, Engine::Vector2 value) {
  constexpr float leastSquaredDistance = 1e-10f;
  const Engine::Vector2 change = value - property.Value();
  const float squaredDistance = change.X * change.X + change.Y * change.Y;
  if (squaredDistance >= leastSquaredDistance) property.SetValue(value);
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
