#pragma once

#include <vector>

#include "Engine/Input/Pointer.h"

// Finds out which object is under each finger, and tells the object what the finger does.
namespace Engine {

// Finds what is at a place of the screen. GraphicRaycaster does so for the interface, and PhysicsRaycaster for things
// of the scene. Raycasters that aren't active are left out.
class Raycaster : public Component {
 public:
  // Adds everything at this place to the list, in any order.
  virtual void Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) = 0;

  void OnEnabled() override;
  void OnDisabled() override;
};

// Lets the game switch off all touches: while an InputModule is disabled, nobody gets pointer events. If there is no
// InputModule at all, touches work.
class InputModule : public Component {
 public:
  void OnCreated() override;
  void OnDestroyed() override;
};

class EventSystem {
 public:
  static void RaycastAll(Vector2 screenPosition, std::vector<PointerHit>& hits);  // the topmost first
  static Object* HitAt(Vector2 screenPosition);
  // Returns whether a finger would touch something at this place. Objects on the layer "Ignore Raycast" don't count.
  static bool IsOverInterface(Vector2 screenPosition);

 private:
  friend class Input;
  // Input calls these in each frame, for everything that the fingers have done.
  static void Move(int finger, Vector2 position);
  static void Press(int finger);
  static void Release(int finger, bool isLost);
  static void Rest();
  static void Scroll(Vector2 notches);
  static void Reset();
};

}  // namespace Engine
