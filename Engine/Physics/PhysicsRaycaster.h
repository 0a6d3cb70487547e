#pragma once

#include "Engine/Input/EventSystem.h"
#include "Engine/Objects/Layers.h"

namespace Engine {

// Beside a camera: lets the boxes that it sees take pointer events.
class PhysicsRaycaster : public Raycaster {
 public:
  LayerMask EventMask;

  void Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) override;
  static void DeclareFields(Framework::Fields<PhysicsRaycaster> fields);
};

}  // namespace Engine
