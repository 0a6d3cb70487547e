#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {

void LandingZoneObject::DeclareFields(Framework::Fields<LandingZoneObject> fields) {
  using Self = LandingZoneObject;
  fields("LandingObject", &Self::_landingObject);
  fields("LandingObjectTransform", &Self::_landingObjectTransform);
  fields("OffsetObject", &Self::_offsetObject);
  fields("HitProjectileParticles", &Self::HitProjectileParticles);
  fields("HitPoint", &Self::_hitPoint);
}

void LandingZoneObject::Init(const LandingZoneObjectContext& context) {
  if (!context.TargetTransform) throw Framework::NullArgumentError("TargetTransform");
  Init();
  const Engine::Rotation turn = context.TargetTransform->Rotation();
  LandingObjectTransform().SetPosition(context.TargetTransform->Position() + turn * _offsetObject.Position);
  LandingObjectTransform().SetRotation(turn * Engine::Rotation::FromEuler(_offsetObject.Rotation));
}

void LookTarget(Engine::Object& object, const Vector3& targetPos) {
  Vector3 direction = targetPos - object.Position();
  direction.Y = 0;
  if (Length(direction) > 1e-5f) object.SetRotation(Engine::Rotation::Looking(direction));
}

Vector3 MoveTowards(const Vector3& from, const Vector3& to, float distance) {
  const float whole = Distance(from, to);
  return whole <= std::max(distance, 0.0f) ? to : Lerp(from, to, whole > 0 ? distance / whole : 1);
}

}  // namespace Zendrik::Game
