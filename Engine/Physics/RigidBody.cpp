#include "Engine/Physics/RigidBody.h"

#include <cmath>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Time.h"
#include "Engine/Objects/Object.h"

namespace Engine {
namespace {

const Register<RigidBody> classes;

constexpr float Bounce = 0.3f;
constexpr float Friction = 8;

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
  if (position.Y <= Floor + Radius) {
    position.Y = Floor + Radius;
    const float kept = std::exp(-Friction * seconds);
    Velocity = {Velocity.X * kept, Velocity.Y < 0 ? -Velocity.Y * Bounce : Velocity.Y, Velocity.Z * kept};
    AngularVelocity = AngularVelocity * kept;
  }
  Owner().SetPosition(position);
  if (const float speed = Length(AngularVelocity); speed > 0) {
    Owner().SetRotation(Rotation::AboutAxis(AngularVelocity / speed, speed * seconds) * Owner().Rotation());
  }
}

}  // namespace Engine
