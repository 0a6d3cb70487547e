#pragma once

#include "Engine/Input/Input.h"
#include "Engine/Objects/Entity.h"

namespace Engine {
class InputModule;
}

namespace Zendrik::Game {

// Tells where the player touches the screen. Buttons and other parts of the interface get their touches from the
// engine. This class is for everything else, such as cameras and "tap to continue". The mouse counts as the first
// finger.
class InputService {
 public:
  explicit InputService(Engine::InputModule* module);

  Engine::InputAction& Finger0() const { return Engine::Input::Actions().Finger0Touch; }
  Engine::InputAction& FingerPosition() const { return Engine::Input::Actions().Finger0Position; }
  Engine::Signal<const Engine::InputAction&>& FingerTouched() const { return Finger0().Performed; }

  Engine::Vector2 GetTouchPosition() const { return FingerPosition().Value(); }
  // How far the first finger has moved in this frame.
  Engine::Vector2 GetMouseDelta() const { return Engine::Input::Actions().Look.Value(); }
  // Returns true while exactly one finger touches the screen.
  bool IsTouching() const;
  // Returns the distance between two fingers, or 0 if there is no second finger.
  float GetZoomDelta() const;
  bool IsPointerOverUIRaycast() const;
  // Returns false if the finger is only on the scene, or on a widget that stands in the scene.
  bool IsOnButtonOrWindow() const;

  // While the input is off, no button reacts to a finger.
  void SetActiveInput(bool isActive);

 private:
  Engine::Ref<Engine::InputModule> _module;
};

}  // namespace Zendrik::Game
