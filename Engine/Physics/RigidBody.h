#pragma once

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// Lets its object fall, tumble and come to rest on a level floor. Bodies do not meet each other.
class RigidBody : public Component {
 public:
  static constexpr float Gravity = 9.81f;

  bool IsKinematic = true;  // then others move it
  bool UsesGravity = true;
  float Mass = 1;
  float Radius = 0.1f;  // how far above the floor its origin rests
  float Floor = 0;      // in the world
  Vector3 Velocity;
  Vector3 AngularVelocity;  // degrees in a second about each axis of the world

  void AddImpulse(const Vector3& impulse) {
    if (!IsKinematic) Velocity += impulse / Mass;
  }

  void Update() override;
  static void DeclareFields(Framework::Fields<RigidBody> fields);
};

}  // namespace Engine
