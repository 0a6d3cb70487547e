#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {

// A LandingZoneObject is a thing on the board, such as a chest or an enemy. Its JSON file can set these fields.
void LandingZoneObject::DeclareFields(Framework::Fields<LandingZoneObject> fields) {
  using Self = LandingZoneObject;
  fields("LandingObject", &Self::_landingObject);
  fields("LandingObjectTransform", &Self::_landingObjectTransform);
  fields("OffsetObject", &Self::_offsetObject);
  fields("HitProjectileParticles", &Self::HitProjectileParticles);
  fields("HitPoint", &Self::_hitPoint);
}

// Places a thing, such as a chest or an enemy, on the board.
void LandingZoneObject::Init(const LandingZoneObjectContext& context) {
  if (!context.TargetTransform) throw Framework::NullArgumentError("TargetTransform");
  Init();  // makes the thing ready again, because it may have been used before
  const Engine::Rotation targetRotation = context.TargetTransform->Rotation();
  const Vector3 offset = targetRotation * _offsetObject.Position;
  LandingObjectTransform().SetPosition(context.TargetTransform->Position() + offset);
  LandingObjectTransform().SetRotation(targetRotation * Engine::Rotation::FromEuler(_offsetObject.Rotation));
}

void LookTarget(Engine::Object& object, const Vector3& targetPos) {
  Vector3 direction = targetPos - object.Position();
  direction.Y = 0;
  const bool isBeside = Length(direction) > 1e-5f;  // otherwise the target is right above or below, in no direction
  if (isBeside) object.SetRotation(Engine::Rotation::Looking(direction));
}

Vector3 MoveTowards(const Vector3& from, const Vector3& to, float distance) {
  const float wholeDistance = Distance(from, to);
  if (wholeDistance <= std::max(distance, 0.0f)) return to;
  return Lerp(from, to, distance / wholeDistance);
}

}  // namespace Zendrik::Game
