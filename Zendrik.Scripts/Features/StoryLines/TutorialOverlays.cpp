#include "Zendrik.Scripts/Features/StoryLines/TutorialOverlays.h"

#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

// On the root of all that a story shows. By its row it lies below the windows, so that one which the player opens
// covers it, as it covers the game.
class GivesWay : public Engine::Component {
 public:
  void LateUpdate() override {
    const UiBlockController& lock = UiBlockController::Instance();
    auto& group = *Owner().Find<Engine::CanvasGroup>();
    group.BlocksRaycasts = !lock.IsSuspended;
    group.Alpha = group.BlocksRaycasts ? 1 : 0;
    // With the lock on, it may be a window that the guide speaks of. What has risen over that stays there until it has
    // faded, and takes along what joins it: they lie over each other in a fixed order.
    if (lock.IsActive() || _raised > 0) Raise(true);
  }
  void OnDisabled() override { Raise(false); }

 private:
  void Raise(bool isRaised) {
    constexpr int overWindows = 440;
    if (std::exchange(_isRaised, isRaised) == isRaised) return;
    _raised += isRaised ? 1 : -1;
    Owner().Find<Engine::Canvas>()->SortingOrder += isRaised ? overWindows : -overWindows;
  }

  static inline int _raised = 0;  // of all
  bool _isRaised = false;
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
