#include "Engine/Rendering/Mesh.h"

#include <utility>

#include "Engine/Classes/FieldTypes.h"

namespace Engine {
namespace {

const Register<Mesh, MeshFilter> classes;

// Where only one of two meshes has such a list, the other's vertices get the default.
template <class T>
void AppendOrFill(std::vector<T>& list, std::size_t first, const std::vector<T>& added, std::size_t count) {
  if (list.empty() && added.empty()) return;
  list.resize(first);
  list.insert(list.end(), added.begin(), added.end());
  list.resize(first + count);
}

}  // namespace

void Mesh::DeclareFields(Framework::Fields<Mesh> fields) {
  Framework::Members<&Mesh::Vertices, &Mesh::Triangles, &Mesh::Normals, &Mesh::Uvs, &Mesh::Colors>()(fields);
}

const Bounds& Mesh::Bounds() const {
  if (std::exchange(_measuredVersion, _version) == _version) return _bounds;
  _bounds = {Vertices.empty() ? Vector3{} : Vertices.front(), {}};
  for (const Vector3& vertex : Vertices) _bounds.Encapsulate(vertex);
  return _bounds;
}

void Mesh::Append(const Mesh& mesh, const Matrix& matrix) {
  const int first = static_cast<int>(Vertices.size());
  if (Normals.size() == Vertices.size() && mesh.Normals.size() == mesh.Vertices.size()) {
    const Matrix inverse = matrix.Inverse();
    for (const Vector3& normal : mesh.Normals) {
      Normals.push_back(Normalized(Vector3{Dot(inverse.X, normal), Dot(inverse.Y, normal), Dot(inverse.Z, normal)}));
    }
  } else {
    Normals.clear();
  }
  AppendOrFill(Uvs, Vertices.size(), mesh.Uvs, mesh.Vertices.size());
  AppendOrFill(Colors, Vertices.size(), mesh.Colors, mesh.Vertices.size());
  MarkChanged();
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
