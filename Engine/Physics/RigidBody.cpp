#include "Engine/Physics/RigidBody.h"

#include <cmath>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Time.h"
#include "Engine/Objects/Object.h"

namespace Engine {
namespace {

const Register<RigidBody> classes;

constexpr float Bounce = 0.3f;  // this share of its speed is left after it has hit the floor
constexpr float Friction = 8;   // how strongly the floor slows it down

}  // namespace

void RigidBody::DeclareFields(Framework::Fields<RigidBody> fields) {
  using Self = RigidBody;
  Framework::Members<&Self::IsKinematic, &Self::UsesGravity, &Self::Mass, &Self::Radius, &Self::Floor>()(fields);
}

void RigidBody::Update() {
  if (IsKinematic) return;
  const float seconds = Time::Delta();
  if (UsesGravity) Velocity.Y -= Gravity * seconds;
  Vector3 position = Owner().Position() + Velocity * seconds;

  const bool isOnFloor = position.Y <= Floor + Radius;
  if (isOnFloor) {
    position.Y = Floor + Radius;  // it may already have fallen a little below it
    // The floor throws the body back up, and friction slows down its other movements. `keptShare` is how much speed is
    // left after this frame. It depends on how long the frame takes, so the body stops after the same time at any frame
    // rate.
    const float keptShare = std::exp(-Friction * seconds);
    const float upwards = Velocity.Y < 0 ? -Velocity.Y * Bounce : Velocity.Y;
    Velocity = {Velocity.X * keptShare, upwards, Velocity.Z * keptShare};
    AngularVelocity = AngularVelocity * keptShare;
  }

  Owner().SetPosition(position);
  const float degreesPerSecond = Length(AngularVelocity);
  if (degreesPerSecond > 0) {
    const Vector3 axis = AngularVelocity / degreesPerSecond;
    Owner().SetRotation(Rotation::AboutAxis(axis, degreesPerSecond * seconds) * Owner().Rotation());
  }
}

}  // namespace Engine
