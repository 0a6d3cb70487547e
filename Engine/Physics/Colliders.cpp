#include "Engine/Physics/Colliders.h"

#include <algorithm>
#include <cmath>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Mesh.h"

namespace Engine {
namespace {

const Register<BoxCollider, TriggerZone, MeshCollider> classes;

std::vector<BoxCollider*> activeBoxes;  // those that rays can hit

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
  const Vector3 pointInObject = Owner().ToWorld().Inverse().Point(point);
  return Bounds{Center, Size}.Contains(pointInObject);
}

std::optional<float> BoxCollider::DistanceAlong(const Ray& ray) const {
  // As seen from the object, the box isn't turned, so its sides are easy to calculate with.
  const Matrix toLocal = Owner().ToWorld().Inverse();
  const Vector3 origin = toLocal.Point(ray.Origin) - Center;
  const Vector3 direction = toLocal.Direction(ray.Direction);

  // The box lies between three pairs of parallel planes, one pair for each axis. The ray enters the box when it has
  // passed the first plane of all three pairs. It leaves the box as soon as it passes the second plane of any pair.
  float entry = -INFINITY, exit = INFINITY;
  for (float Vector3::* axis : {&Vector3::X, &Vector3::Y, &Vector3::Z}) {
    const float half = Size.*axis / 2;
    const bool isParallel = direction.*axis == 0;
    if (isParallel) {
      // The ray runs parallel to these two planes and never passes them. If it doesn't begin between them, it misses
      // the box.
      if (std::abs(origin.*axis) > half) return std::nullopt;
      continue;
    }
    const float toLower = (-half - origin.*axis) / direction.*axis;
    const float toUpper = (half - origin.*axis) / direction.*axis;
    entry = std::max(entry, std::min(toLower, toUpper));
    exit = std::min(exit, std::max(toLower, toUpper));
  }

  // `entry` is negative if the ray begins inside the box or leads away from it.
  const bool isHit = entry >= 0 && entry <= exit;
  return isHit ? std::optional(entry) : std::nullopt;
}

void TriggerZone::Update() {
  const BoxCollider* const own = Owner().Find<BoxCollider>();
  std::vector<Ref<BoxCollider>> inside;
  for (BoxCollider* other : activeBoxes) {
    if (!own || other == own) continue;
    const Vector3 middle = other->Owner().ToWorld().Point(other->Center);
    if (own->Contains(middle)) inside.push_back(other);
  }

  // A listener of Entered or Exited may switch off this component, which empties _inside. So the loops below use
  // copies.
  const std::vector<Ref<BoxCollider>> before = std::exchange(_inside, inside);
  const auto contains = [](const std::vector<Ref<BoxCollider>>& boxes, const Ref<BoxCollider>& box) {
    return std::ranges::find(boxes, box) != boxes.end();
  };
  for (const Ref<BoxCollider>& other : before) {
    if (other && !contains(inside, other)) Exited.Raise(*other);
  }
  for (const Ref<BoxCollider>& other : inside) {
    if (other && !contains(before, other)) Entered.Raise(*other);
  }
}

std::optional<RayHit> Raycast(const Ray& ray, LayerMask layers) {
  std::optional<RayHit> nearest;
  for (BoxCollider* box : activeBoxes) {
    if (box->IsDestroyed() || !layers.Has(box->Owner().Layer())) continue;
    const std::optional<float> distance = box->DistanceAlong(ray);
    if (!distance) continue;
    const bool isNearest = !nearest || *distance < nearest->Distance;
    if (isNearest) nearest = {.Collider = box, .Point = ray.At(*distance), .Distance = *distance};
  }
  return nearest;
}

}  // namespace Engine
