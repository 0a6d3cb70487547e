#pragma once

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// Lets its object fall, roll and come to rest on a flat floor. Bodies don't notice each other: two dice can lie in the
// same place.
class RigidBody : public Component {
 public:
  static constexpr float Gravity = 9.81f;  // after each second, it falls by so many metres per second faster

  bool IsKinematic = true;  // if true, the body doesn't move by itself, and others can move its object
  bool UsesGravity = true;
  float Mass = 1;
  float Radius = 0.1f;  // how far above the floor its origin rests
  float Floor = 0;      // the height of the floor in the world
  Vector3 Velocity;
  Vector3 AngularVelocity;  // how many degrees it turns per second about each axis of the world

  // A heavy body gets less speed from the same push.
  void AddImpulse(const Vector3& impulse) {
    if (!IsKinematic) Velocity += impulse / Mass;
  }

  void Update() override;
  static void DeclareFields(Framework::Fields<RigidBody> fields);
};

}  // namespace Engine
