#pragma once

#include "Engine/Interface/Button.h"
#include "Orvane.Local.Shared/Flags/Flags.h"

namespace Zendrik::Game {

// Several features can block this button, without knowing of each other. Each adds a flag to Interactable.
class FlaggedButton : public Engine::Component {
 public:
  Engine::Ref<Engine::Button> Button;  // the one on its object, unless the JSON file names another
  Shared::AndFlag Interactable{true};

  void OnCreated() override;
  static constexpr Framework::Members<&FlaggedButton::Button> DeclareFields{};

 private:
  void OnChanged();

  Framework::Subscription _changed;
};

// Lets the player click on objects that aren't buttons.
class ClickableGraphic : public Engine::Component, public Engine::IPointerClickHandler {
 public:
  Framework::Event<> OnClick;

  void OnPointerClick(Engine::PointerEvent&) override { OnClick.Raise(); }
};

}  // namespace Zendrik::Game
