#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// Knows where characters can walk, and finds paths for them. They can walk on the active MeshColliders of its object
// and of the objects below it, unless these are too steep.
class NavMeshSurface : public Component {
 public:
  float CellSize = 0.5f;  // how exact the ground is: details that are smaller than this are lost

  NavMeshSurface();
  ~NavMeshSurface() override;

  // Call this after the colliders have changed.
  void Rebuild();

  // Returns nothing if no ground is within the radius.
  std::optional<Vector3> NearestPoint(const Vector3& point, float radius);
  // Returns the corners of the way, including its first and last point. If `to` can't be reached, the way ends as near
  // to it as possible. Returns an empty list if `from` or `to` is far away from the ground.
  std::vector<Vector3> FindPath(const Vector3& from, const Vector3& to);

  static void DeclareFields(Framework::Fields<NavMeshSurface> fields);

 private:
  // The ground, in the form in which the library Recast can find paths on it.
  struct Baked;
  Baked* Ground();

  std::vector<Vector3> _vertices;  // these two are the new ground, until it has been calculated
  std::vector<int> _triangles;
  std::unique_ptr<Baked> _baked;
};

}  // namespace Engine
