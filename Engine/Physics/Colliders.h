#pragma once

#include <optional>
#include <vector>

#include "Engine/Geometry/Ray.h"
#include "Engine/Objects/Component.h"
#include "Engine/Objects/Layers.h"
#include "Orvane.Framework/Events/Event.h"

// Colliders give objects a solid shape. A BoxCollider can be hit by rays, so a finger can press its object. Characters
// walk on a MeshCollider.
namespace Engine {

struct Mesh;

// A box that moves, turns and grows with its object. In content, its size is enough: "BoxCollider": [2, 3, 0.1].
class BoxCollider : public Component {
 public:
  Vector3 Size{1, 1, 1};
  Vector3 Center;

  bool Contains(const Vector3& point) const;  // a point of the world
  // Returns nothing if the ray misses the box, or begins inside it.
  std::optional<float> DistanceAlong(const Ray& ray) const;

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<BoxCollider> fields);
};

// Raises Entered when the middle of an active collider comes into the BoxCollider of its object, and Exited when the
// collider leaves this box or is switched off. If the collider is destroyed, Exited isn't raised.
class TriggerZone : public Component {
 public:
  Framework::Event<BoxCollider&> Entered, Exited;

  void Update() override;
  void OnDisabled() override { _inside.clear(); }

 private:
  std::vector<Ref<BoxCollider>> _inside;  // the colliders that were inside in the last frame
};

// Characters can walk on this mesh, if this object or one of its parents has a NavMeshSurface.
struct MeshCollider : Component {
  Ref<Mesh> SharedMesh;

  static void DeclareFields(Framework::Fields<MeshCollider> fields);
};

struct RayHit {
  BoxCollider* Collider;
  Vector3 Point;
  float Distance;
};

// Returns the nearest active BoxCollider that the ray hits, or nothing.
std::optional<RayHit> Raycast(const Ray& ray, LayerMask layers = {});

}  // namespace Engine
