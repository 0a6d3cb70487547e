#pragma once

#include "Engine/Interface/Button.h"

namespace Engine {
class Image;
}

namespace Zendrik::Game {

// A press that lasts is a long click, and its release is then no ordinary click.
class LongClickButton : public Engine::Button, public Engine::IPointerExitHandler {
 public:
  // From 0 to 1 while it is held, and 0 once that is over.
  Engine::AuthoredEvent<float> LongClickProgress;
  // A finger that begins to drag counts as one that leaves.
  Engine::AuthoredEvent<> LongClick, PointerDown, PointerExit;
  // Every click, before the ordinary one: also after a long click, and while it is not interactable.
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
  std::optional<double> _startTime;  // of the press that may become a long click
  Engine::PointerEvent* _press = nullptr;
  bool _skipClick = false;
};

// Reports a click that comes while it can't be pressed.
class ClickFallbackButton : public Engine::Button {
 public:
  void OnPointerClick(Engine::PointerEvent& event) override;
  static void DeclareFields(Framework::Fields<ClickFallbackButton> fields);

 protected:
  virtual void OnInteractableDisabledClick() { _onInteractableDisabledClick.Raise(); }

 private:
  Engine::AuthoredEvent<> _onInteractableDisabledClick;
};

// Empties an image, from full at each reset.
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
