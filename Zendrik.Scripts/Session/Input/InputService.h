#pragma once

#include "Engine/Input/Input.h"
#include "Engine/Objects/Entity.h"

namespace Engine {
class InputModule;
}

namespace Zendrik::Game {

// Tells where the player touches the screen. Buttons and other parts of the interface get their touches from the
// engine. This class is for everything else, such as cameras, tooltips and "tap to continue". The mouse counts as the
// first finger.
class InputService {
 public:
  explicit InputService(Engine::InputModule* module);

  Engine::InputAction& Finger0() const { return Engine::Input::Actions().Finger0Touch; }
  Engine::InputAction& FingerPosition() const { return Engine::Input::Actions().Finger0Position; }
  // Raised when the first finger touches the screen, wherever that is.
  Engine::Signal<const Engine::InputAction&>& FingerTouched() const { return Finger0().Performed; }

  Engine::Vector2 GetTouchPosition() const { return FingerPosition().Value(); }
  // Returns how far the first finger has moved in this frame.
  Engine::Vector2 GetMouseDelta() const { return Engine::Input::Actions().Look.Value(); }
  // Returns true while exactly one finger touches the screen.
  bool IsTouching() const;
  // Returns the distance between two fingers, or 0 if there is no second finger.
  float GetZoomDelta() const;
  // Returns true if the finger is on a part of the interface.
  bool IsPointerOverUIRaycast() const;
  // Returns true if the finger is on a button, a window or another part of the screen. Returns false if it is only on
  // the scene, or on a widget that stands in the scene.
  bool IsOnScreen() const;

  // Switches the interface on or off. While it is off, no button reacts to a finger.
  void SetActiveInput(bool isActive);

 private:
  Engine::Ref<Engine::InputModule> _module;
};

}  // namespace Zendrik::Game
