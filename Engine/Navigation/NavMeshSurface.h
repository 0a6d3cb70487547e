#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// The ground that can be walked on: what faces up of the active mesh colliders on and below its object.
class NavMeshSurface : public Component {
 public:
  float CellSize = 0.5f;

  NavMeshSurface();
  ~NavMeshSurface() override;

  // From the colliders as they are now. The work is put off until somebody asks for a point or a path.
  void Rebuild();

  std::optional<Vector3> NearestPoint(const Vector3& point, float radius);
  // The corners of the way, both ends included; where the end can't be reached, it leads as near as it can. Empty when
  // one of the ends is far from the ground.
  std::vector<Vector3> FindPath(const Vector3& from, const Vector3& to);

  static void DeclareFields(Framework::Fields<NavMeshSurface> fields);

 private:
  struct Baked;
  // Null without ground.
  Baked* Ground();

  std::vector<Vector3> _vertices;  // that wait to be baked
  std::vector<int> _triangles;
  std::unique_ptr<Baked> _baked;
};

}  // namespace Engine
