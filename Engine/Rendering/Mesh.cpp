#include "Engine/Rendering/Mesh.h"

#include <utility>

#include "Engine/Classes/FieldTypes.h"

namespace Engine {
namespace {

const Register<Mesh, MeshFilter> classes;

// The values are, for example, the colours of the vertices. `first` is how many vertices the mesh had before, and
// `count` how many are added. If one of the two meshes has no colours, its vertices get the default colour.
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
  if (_measuredVersion == _version) return _bounds;
  _measuredVersion = _version;
  _bounds = {Vertices.empty() ? Vector3{} : Vertices.front(), {}};
  for (const Vector3& vertex : Vertices) _bounds.Encapsulate(vertex);
  return _bounds;
}

void Mesh::Append(const Mesh& mesh, const Matrix& matrix) {
  const int first = static_cast<int>(Vertices.size());

  // A normal is the direction in which the surface faces. Normals need another matrix than vertices: if a hill gets
  // flatter, its normals must get steeper. If one of the two meshes has no normals, the result has none either.
  const bool bothHaveNormals = Normals.size() == Vertices.size() && mesh.Normals.size() == mesh.Vertices.size();
  if (bothHaveNormals) {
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

  // A triangle can only be seen from the side from which its corners follow each other clockwise. A matrix that mirrors
  // the mesh changes this side, so two corners of each triangle are swapped.
  const bool isMirrored = Dot(Cross(matrix.X, matrix.Y), matrix.Z) < 0;
  const int second = isMirrored ? 2 : 1, third = isMirrored ? 1 : 2;
  for (std::size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3) {
    const int* const corners = &mesh.Triangles[i];
    for (const int corner : {0, second, third}) Triangles.push_back(first + corners[corner]);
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
