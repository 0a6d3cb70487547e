#pragma once

#include "Engine/Interface/Button.h"
#include "Orvane.Local.Shared/Flags/Flags.h"

namespace Zendrik::Game {

// A button that several features can block, without knowing of each other. Each feature adds a flag to Interactable.
// The button can be pressed only while all flags are true.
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

// Raises OnClick when its object is clicked. So objects that aren't buttons can be clicked too.
class ClickableGraphic : public Engine::Component, public Engine::IPointerClickHandler {
 public:
  Framework::Event<> OnClick;

  void OnPointerClick(Engine::PointerEvent&) override { OnClick.Raise(); }
};

}  // namespace Zendrik::Game
