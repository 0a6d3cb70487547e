/*
 * Turns a screen position into a ray, using the camera on the same object, and appends at most one
 * hit: the nearest box in the camera's layers.
 */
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
  // The qualifier is needed because this method's own name hides the free function.
  const std::optional<RayHit> hit = Engine::Raycast(ray, camera->CullingMask);
  if (!hit) return;
  hits.push_back({.Object = hit->Collider->Owner(),
                  .Raycaster = this,
                  .IsInScene = true,
                  .Distance = hit->Distance,
                  .WorldPosition = hit->Point});
}

}  // namespace Engine
