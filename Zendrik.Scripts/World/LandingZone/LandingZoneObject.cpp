#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace Zendrik::Game {

void LandingZoneObject::Init(const LandingZoneObjectContext& context) {
  Init();
  const Engine::Object& target = *context.TargetTransform;
  LandingObjectTransform().SetPosition(target.Position() + target.Rotation() * _offsetObject.Position);
  LandingObjectTransform().SetRotation(target.Rotation() * Engine::Rotation::FromEuler(_offsetObject.Rotation));
}

}  // namespace Zendrik::Game
