#pragma once

#include "Engine/Input/EventSystem.h"

namespace Engine {

// Beside a camera: lets the boxes that it sees take pointer events.
class PhysicsRaycaster : public Raycaster {
 public:
  void Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) override;
};

}  // namespace Engine
