#pragma once

#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Placement.h"
#include "Engine/Geometry/Ray.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// Each fills the cube of edge 1 around the origin. Round ones stand on Y, a Cup is wider at the top, and a roof's ridge
// runs along Z. A Tire lies flat and is 0.2 thick; an Arch is one half of it, which stands. Plane, Disc and Ring lie
// flat and face up; a Quad stands upright and faces a camera that looks along Z. A Spot is a disc that fades out to its
// rim.
enum class Shape { Box, Cylinder, Cone, Sphere, Pyramid, Roof, Cup, Tire, Arch, Plane, Disc, Ring, Spot, Quad };

// Triangles, whose corners go round clockwise as seen from their front.
struct Mesh : DataAsset {
  std::vector<Vector3> Vertices;
  std::vector<int> Triangles;  // the corners of each, as positions in the list of vertices
  // One for each vertex, or none. Without normals, every triangle is lit as the flat thing that it is.
  std::vector<Vector3> Normals;
  std::vector<Vector2> Uvs;  // from the upper left corner of a picture
  std::vector<Color> Colors;

  // The shared one of a shape.
  static const Mesh& Of(Engine::Shape shape);

  // Adds another mesh, placed by the matrix.
  void Append(const Mesh& mesh, const Matrix& matrix);
  // To be called by whoever changes the lists of a mesh that may have been drawn or measured.
  void MarkChanged() { ++_version; }
  int Version() const { return _version; }
  const Engine::Bounds& Bounds() const;

  static void DeclareFields(Framework::Fields<Mesh> fields);

 private:
  int _version = 0;
  mutable int _measuredVersion = -1;
  mutable Engine::Bounds _bounds;
};

// Gives an object its shape: "MeshFilter": "SailMesh".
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
