#include "Engine/Physics/Colliders.h"

#include <algorithm>
#include <cmath>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Mesh.h"

namespace Engine {
namespace {

const Register<BoxCollider, TriggerZone, MeshCollider> classes;

std::vector<BoxCollider*> activeBoxes;

}  // namespace

void BoxCollider::DeclareFields(Framework::Fields<BoxCollider> fields) {
  Framework::Members<&BoxCollider::Size, &BoxCollider::Center>()(fields);
}

void MeshCollider::DeclareFields(Framework::Fields<MeshCollider> fields) {
  Framework::Members<&MeshCollider::SharedMesh>()(fields);
}

void BoxCollider::OnEnabled() {
  activeBoxes.push_back(this);
}

void BoxCollider::OnDisabled() {
  std::erase(activeBoxes, this);
}

bool BoxCollider::Contains(const Vector3& point) const {
  return Bounds{Center, Size}.Contains(Owner().ToWorld().Inverse().Point(point));
}

std::optional<float> BoxCollider::DistanceAlong(const Ray& ray) const {
  const Matrix toLocal = Owner().ToWorld().Inverse();
  const Vector3 origin = toLocal.Point(ray.Origin) - Center, direction = toLocal.Direction(ray.Direction);
  float entry = -INFINITY, exit = INFINITY;
  for (float Vector3::* axis : {&Vector3::X, &Vector3::Y, &Vector3::Z}) {
    const float half = Size.*axis / 2;
    if (direction.*axis == 0) {
      if (std::abs(origin.*axis) > half) return std::nullopt;
      continue;
    }
    const float first = (-half - origin.*axis) / direction.*axis, second = (half - origin.*axis) / direction.*axis;
    entry = std::max(entry, std::min(first, second));
    exit = std::min(exit, std::max(first, second));
  }
  return entry >= 0 && entry <= exit ? std::optional(entry) : std::nullopt;
}

void TriggerZone::Update() {
  const BoxCollider* const own = Owner().Find<BoxCollider>();
  std::vector<Ref<BoxCollider>> inside;
  for (BoxCollider* other : activeBoxes) {
    if (own && other != own && own->Contains(other->Owner().ToWorld().Point(other->Center))) inside.push_back(other);
  }
  const std::vector<Ref<BoxCollider>> before = std::exchange(_inside, inside);
  for (const Ref<BoxCollider>& other : before) {
    if (other && std::ranges::find(inside, other) == inside.end()) Exited.Raise(*other);
  }
  for (const Ref<BoxCollider>& other : inside) {
    if (other && std::ranges::find(before, other) == before.end()) Entered.Raise(*other);
  }
}

std::optional<RayHit> Raycast(const Ray& ray, LayerMask layers) {
  std::optional<RayHit> nearest;
  for (BoxCollider* box : activeBoxes) {
    if (box->IsDestroyed() || !layers.Has(box->Owner().Layer())) continue;
    const std::optional<float> distance = box->DistanceAlong(ray);
    if (distance && (!nearest || *distance < nearest->Distance)) nearest = {box, ray.At(*distance), *distance};
  }
  return nearest;
}

}  // namespace Engine
