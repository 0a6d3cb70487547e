#pragma once

#include <vector>

#include "Engine/Input/Pointer.h"

// Turns fingers into pointer events for whatever the raycasters find under them.
namespace Engine {

// Is asked while it is active. GraphicRaycaster finds the interface; others find what lies in the scene.
class Raycaster : public Component {
 public:
  // Appends its hits, in any order.
  virtual void Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) = 0;

  void OnEnabled() override;
  void OnDisabled() override;
};

// While one of these is switched off, no pointer event is sent. There needn't be any.
class InputModule : public Component {
 public:
  void OnCreated() override;
  void OnDestroyed() override;
};

class EventSystem {
 public:
  // Replaces the list's content by all hits, the topmost first.
  static void RaycastAll(Vector2 screenPosition, std::vector<PointerHit>& hits);
  // The object that a press there would hit, or null.
  static Object* HitAt(Vector2 screenPosition);
  // Objects of the layer "Ignore Raycast" don't count.
  static bool IsOverInterface(Vector2 screenPosition);

 private:
  friend class Input;
  static void Move(int finger, Vector2 position);
  static void Press(int finger);
  static void Release(int finger, bool isLost);
  // Once in each frame, after all that the fingers have done.
  static void Rest();
  static void Scroll(Vector2 notches);
  static void Reset();
};

}  // namespace Engine
