#include "Engine/Physics/PhysicsRaycaster.h"

#include "Engine/Physics/Colliders.h"
#include "Engine/Rendering/Camera.h"

namespace Engine {
namespace {

const Register<PhysicsRaycaster> classes;

}  // namespace

void PhysicsRaycaster::Raycast(Vector2 screenPosition, std::vector<PointerHit>& hits) {
  const Camera* const camera = Owner().Find<Camera>();
  if (!camera) return;
  const Ray ray = camera->ScreenPointToRay(screenPosition);
  if (const std::optional<RayHit> hit = Engine::Raycast(ray, camera->CullingMask)) {
    hits.push_back({hit->Collider->Owner(), this, true, hit->Distance, 0, hit->Point});
  }
}

}  // namespace Engine
