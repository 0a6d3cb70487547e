#pragma once

#include "Engine/Input/EventSystem.h"

namespace Engine {

// Lets the player touch things of the scene: every object with a BoxCollider that the camera sees gets pointer events.
// Add this component to the camera's object.
class PhysicsRaycaster : public Raycaster {
 public:
  void Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) override;
};

}  // namespace Engine
