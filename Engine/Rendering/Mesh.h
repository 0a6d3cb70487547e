#pragma once

#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Placement.h"
#include "Engine/Objects/Component.h"

namespace Engine {

struct Mesh : DataAsset {
  std::vector<Vector3> Vertices;
  std::vector<int> Triangles;  // the corners of each, as positions in the list of vertices

  // Adds another mesh, placed by the matrix.
  void Append(const Mesh& mesh, const Matrix& matrix);

  static void DeclareFields(Framework::Fields<Mesh> fields);
};

// Gives an object its shape.
class MeshFilter : public Component {
 public:
  Ref<Mesh> SharedMesh;

  // A new, empty mesh that belongs to this component.
  Mesh& MakeMesh();

  static void DeclareFields(Framework::Fields<MeshFilter> fields);

 private:
  std::unique_ptr<Mesh> _mesh;
};

}  // namespace Engine
