#include "Zendrik.Scripts/Features/StoryLines/TutorialOverlays.h"

#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

// On the root of all that a story shows.
struct GivesWayToScreens : Engine::Component {
  void LateUpdate() override {
    auto& group = *Owner().Find<Engine::CanvasGroup>();
    // The stories stand still while the line is cut. What tells of that lies over all of this.
    group.BlocksRaycasts =
        !UiBlockController::Instance().IsSuspended && !UiBlockController::IsCovered(&Engine::Rectangle::Of(Owner()));
    group.Alpha = group.BlocksRaycasts ? 1 : 0;
  }
};

struct PointingHand : Engine::Component {
  Ref<Engine::Object> Finger;
  std::optional<Ref<Engine::Rectangle>> Element;
  Engine::Vector2 Offset;

  void LateUpdate() override {
    const bool isThere = Element && *Element && (*Element)->IsActiveInScene();
    Finger->SetActive(!Element || isThere);
    if (!isThere) return;
    Engine::Rectangle& own = Engine::Rectangle::Of(Owner());
    own.SetPosition(own.Parent()->ScreenToLocal((*Element)->ScreenArea().Center()) + Offset);
  }

  static constexpr Members<&PointingHand::Finger> DeclareFields{};
};

const Register<GivesWayToScreens, PointingHand> classes;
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

void StoryLineFistViewModel::PointAt(Engine::Vector2 position) {
  CursorRect().Owner().Find<PointingHand>()->Element.reset();
  CursorRect().SetPosition(position);
}

const Engine::Rectangle* StoryLineFistViewModel::Element() const {
  const auto& element = CursorRect().Owner().Find<PointingHand>()->Element;
  return element ? element->Get() : nullptr;
}

void StoryLineFistViewModel::PointAt(Engine::Rectangle& element, Engine::Vector2 offset) {
  PointingHand& hand = *CursorRect().Owner().Find<PointingHand>();
  hand.Element = element;
  hand.Offset = offset;
}

}  // namespace Zendrik::Game
