#pragma once

#include "Engine/Interface/Button.h"

namespace Engine {
class Image;
}

namespace Zendrik::Game {

// After a long press, Clicked isn't raised when the finger is lifted.
class LongClickButton : public Engine::Button, public Engine::IPointerExitHandler {
 public:
  // Raised in each frame of a press, with a value that rises from 0 to 1. Raised with 0 when the press ends, or becomes
  // a long click.
  Engine::AuthoredEvent<float> LongClickProgress;
  // PointerExit is raised when the finger leaves the button, or begins to drag something.
  Engine::AuthoredEvent<> LongClick, PointerDown, PointerExit;
  // Raised before Clicked. Unlike Clicked, it is also raised after a long click, and while the button isn't
  // interactable.
  Engine::AuthoredEvent<> UnblockableClick;

  bool IsPointerDown() const { return _press != nullptr; }

  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnPointerClick(Engine::PointerEvent& event) override;
  void OnPointerExit(Engine::PointerEvent& event) override;
  void Update() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<LongClickButton> fields);

 private:
  void StopWaiting();
  void EndAtDrag();

  float _longClickDuration = 0.3f;
  std::optional<double> _startTime;        // when the press began; empty if it can't become a long click anymore
  Engine::PointerEvent* _press = nullptr;  // null while no finger is on the button
  bool _skipClick = false;                 // this press was a long click
};

// A button that also reports taps while it isn't interactable.
class ClickFallbackButton : public Engine::Button {
 public:
  void OnPointerClick(Engine::PointerEvent& event) override;
  static void DeclareFields(Framework::Fields<ClickFallbackButton> fields);

 protected:
  virtual void OnInteractableDisabledClick() { _onInteractableDisabledClick.Raise(); }

 private:
  Engine::AuthoredEvent<> _onInteractableDisabledClick;
};

// Shows a cooldown: an image that is full after ResetCoolDown, and then becomes empty.
class CooldownDiceRollButton : public Engine::Component {
 public:
  void ResetCoolDown() { _cooldownTimer = 0; }

  void Update() override;
  static void DeclareFields(Framework::Fields<CooldownDiceRollButton> fields);
  static void DeclareMethods(Engine::Methods<CooldownDiceRollButton> methods);

 private:
  Engine::Ref<Engine::Image> _cooldownImage;
  float _cooldownTime = 1, _cooldownTimer = 0;
};

}  // namespace Zendrik::Game
