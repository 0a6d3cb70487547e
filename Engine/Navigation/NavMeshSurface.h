#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// Knows where characters can walk, and finds paths for them. The ground is made of the active MeshColliders on its
// object and below, except for what is too steep.
class NavMeshSurface : public Component {
 public:
  float CellSize = 0.5f;  // how exact the ground is: details that are smaller than this are lost

  NavMeshSurface();
  ~NavMeshSurface() override;

  // Call this after the colliders have changed. The ground is calculated only when somebody asks for a point or a path.
  void Rebuild();

  // Returns the point of the ground that is nearest to this one, or nothing if none is within the radius.
  std::optional<Vector3> NearestPoint(const Vector3& point, float radius);
  // Returns the corners of the way, including its first and last point. If `to` can't be reached, the way leads as near
  // to it as possible. Returns nothing if `from` or `to` is far away from the ground.
  std::vector<Vector3> FindPath(const Vector3& from, const Vector3& to);

  static void DeclareFields(Framework::Fields<NavMeshSurface> fields);

 private:
  // The ground as the library Recast needs it to find paths.
  struct Baked;
  // Returns the ground, and calculates it first if it has changed. Returns null if there is none.
  Baked* Ground();

  std::vector<Vector3> _vertices;  // these two are the new ground, until it has been calculated
  std::vector<int> _triangles;
  std::unique_ptr<Baked> _baked;
};

}  // namespace Engine
