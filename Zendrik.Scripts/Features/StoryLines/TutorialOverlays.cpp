#include "Zendrik.Scripts/Features/StoryLines/TutorialOverlays.h"

#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

// On the root of all that a story shows.
struct GivesWayToPopups : Engine::Component {
  void LateUpdate() override {
    auto& group = *Owner().Find<Engine::CanvasGroup>();
    group.BlocksRaycasts = !UiBlockController::Instance().IsSuspended;
    group.Alpha = group.BlocksRaycasts ? 1 : 0;
  }
};

const Register<GivesWayToPopups> classes;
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
