#pragma once

#include "Engine/Input/Input.h"
#include "Engine/Objects/Entity.h"

namespace Engine {
class InputModule;
}

namespace Zendrik::Game {

// The fingers, for whoever is no widget: cameras, cards, tooltips, "tap to continue".
class InputService {
 public:
  explicit InputService(Engine::InputModule* module);

  Engine::InputAction& Finger0() const { return Engine::Input::Actions().Finger0Touch; }
  Engine::InputAction& FingerPosition() const { return Engine::Input::Actions().Finger0Position; }
  // Raised when the first finger comes down, wherever it does.
  Engine::Signal<const Engine::InputAction&>& FingerTouched() const { return Finger0().Performed; }

  Engine::Vector2 GetTouchPosition() const { return FingerPosition().Value(); }
  Engine::Vector2 GetMouseDelta() const { return Engine::Input::Actions().Look.Value(); }
  // With exactly one finger.
  bool IsTouching() const;
  // How far two fingers are apart; 0 without a second one.
  float GetZoomDelta() const;
  bool IsPointerOverUIRaycast() const;
  // On something that lies over the scene, rather than on what stands in it.
  bool IsOnScreen() const;

  // Switched off, no widget hears of a finger.
  void SetActiveInput(bool isActive);

 private:
  Engine::Ref<Engine::InputModule> _module;
};

}  // namespace Zendrik::Game
