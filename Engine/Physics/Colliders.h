#pragma once

#include <optional>
#include <vector>

#include "Engine/Geometry/Ray.h"
#include "Engine/Objects/Component.h"
#include "Engine/Objects/Layers.h"
#include "Orvane.Framework/Events/Event.h"

// What rays hit and what can be walked on.
namespace Engine {

struct Mesh;

// Placed, turned and scaled with its object: "BoxCollider": [2, 3, 0.1].
class BoxCollider : public Component {
 public:
  Vector3 Size{1, 1, 1};
  Vector3 Center;

  bool Contains(const Vector3& point) const;
  // How far along the ray it is entered; a ray that begins inside does not hit it.
  std::optional<float> DistanceAlong(const Ray& ray) const;

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<BoxCollider> fields);
};

// Tells when the middle of an active collider comes into the one of its own object, and when it leaves it or is
// switched off. Nothing is told of one that is destroyed.
class TriggerZone : public Component {
 public:
  Framework::Event<BoxCollider&> Entered, Exited;

  void Update() override;
  void OnDisabled() override { _inside.clear(); }

 private:
  std::vector<Ref<BoxCollider>> _inside;
};

// Ground for a NavMeshSurface above it.
struct MeshCollider : Component {
  Ref<Mesh> SharedMesh;

  static void DeclareFields(Framework::Fields<MeshCollider> fields);
};

struct RayHit {
  BoxCollider* Collider;
  Vector3 Point;
  float Distance;
};

// The nearest active box on one of the layers.
std::optional<RayHit> Raycast(const Ray& ray, LayerMask layers = {});

}  // namespace Engine
