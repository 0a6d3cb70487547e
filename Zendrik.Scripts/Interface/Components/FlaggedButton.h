#pragma once

#include "Engine/Interface/Button.h"
#include "Orvane.Local.Shared/Flags/Flags.h"

namespace Zendrik::Game {

// The button can be pressed while every flag that features have added is true. It is written only when that changes.
class FlaggedButton : public Engine::Component {
 public:
  Engine::Ref<Engine::Button> Button;  // the one on its object, unless content names another
  Shared::AndFlag Interactable{true};

  void OnCreated() override;
  static constexpr Framework::Members<&FlaggedButton::Button> DeclareFields{};

 private:
  void OnChanged();

  Framework::Subscription _changed;
};

class ClickableGraphic : public Engine::Component, public Engine::IPointerClickHandler {
 public:
  Framework::Event<> OnClick;

  void OnPointerClick(Engine::PointerEvent&) override { OnClick.Raise(); }
};

}  // namespace Zendrik::Game
