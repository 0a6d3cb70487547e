#include "Engine/Rendering/Mesh.h"

#include "Engine/Classes/FieldTypes.h"

namespace Engine {
namespace {

const Register<Mesh, MeshFilter> classes;

}  // namespace

void Mesh::DeclareFields(Framework::Fields<Mesh> fields) {
  fields("Vertices", &Mesh::Vertices);
  fields("Triangles", &Mesh::Triangles);
}

void Mesh::Append(const Mesh& mesh, const Matrix& matrix) {
  const int first = static_cast<int>(Vertices.size());
  for (const Vector3& vertex : mesh.Vertices) Vertices.push_back(matrix.Point(vertex));
  // A mirrored triangle is gone round the other way, so that its front stays in front.
  const bool isMirrored = Dot(Cross(matrix.X, matrix.Y), matrix.Z) < 0;
  for (std::size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3) {
    const int* const corners = &mesh.Triangles[i];
    for (const int corner : {0, isMirrored ? 2 : 1, isMirrored ? 1 : 2}) Triangles.push_back(first + corners[corner]);
  }
}

void MeshFilter::DeclareFields(Framework::Fields<MeshFilter> fields) {
  fields("SharedMesh", &MeshFilter::SharedMesh);
}

Mesh& MeshFilter::MakeMesh() {
  _mesh = std::make_unique<Mesh>();
  SharedMesh = _mesh.get();
  return *_mesh;
}

}  // namespace Engine
