#include "Engine/Physics/PhysicsRaycaster.h"

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Physics/Colliders.h"
#include "Engine/Rendering/Camera.h"

namespace Engine {
namespace {

const Register<PhysicsRaycaster> classes;

}  // namespace

void PhysicsRaycaster::DeclareFields(Framework::Fields<PhysicsRaycaster> fields) {
  fields("EventMask", &PhysicsRaycaster::EventMask);
}

void PhysicsRaycaster::Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) {
  const Camera* const camera = Owner().Find<Camera>();
  if (!camera) return;
  const LayerMask layers{EventMask.Bits & camera->CullingMask.Bits};
  if (const std::optional<RayHit> hit = Engine::Raycast(camera->ScreenPointToRay(screenPosition), layers)) {
    hits.push_back({hit->Collider->Owner(), this, true, hit->Distance, 0, hit->Point});
  }
}

}  // namespace Engine
