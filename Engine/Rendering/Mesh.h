#pragma once

#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Placement.h"
#include "Engine/Geometry/Ray.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// The simple shapes. Each fits into a cube around the origin whose sides are 1 long. Round shapes stand upright, a Cup
// is wider at the top, and the ridge of a Roof runs along Z. A Tire is a thick ring that lies on the ground, and an
// Arch is one half of it that stands upright. Plane, Disc and Ring are flat and lie on the ground. A Spot is a disc
// that fades out towards its edge. A Quad is a flat square that stands upright, and faces a camera that looks along Z.
enum class Shape { Box, Cylinder, Cone, Sphere, Pyramid, Roof, Cup, Tire, Arch, Plane, Disc, Ring, Spot, Quad };

// A surface of triangles. Seen from the front of a triangle, its corners follow each other clockwise.
struct Mesh : DataAsset {
  std::vector<Vector3> Vertices;
  std::vector<int> Triangles;  // the numbers of the vertices at the corners, three for each triangle
  // Normals, Uvs and Colors have one entry for each vertex, or are empty. A normal is the direction in which the
  // surface faces. Without normals, each triangle is lit as a flat face.
  std::vector<Vector3> Normals;
  // Which point of a picture is shown at the vertex: (0, 0) is the upper left corner of the picture, and (1, 1) the
  // lower right one.
  std::vector<Vector2> Uvs;
  std::vector<Color> Colors;

  // All things of this shape share the mesh.
  static const Mesh& Of(Engine::Shape shape);

  // Adds a copy of another mesh, which the matrix moves, turns and scales.
  void Append(const Mesh& mesh, const Matrix& matrix);
  // Call this after you have changed one of the lists above. Otherwise, the old surface may still be drawn.
  void MarkChanged() { ++_version; }
  int Version() const { return _version; }
  const Engine::Bounds& Bounds() const;

  static void DeclareFields(Framework::Fields<Mesh> fields);

 private:
  int _version = 0;
  mutable int _measuredVersion = -1;  // the version for which _bounds is right
  mutable Engine::Bounds _bounds;
};

// Says which mesh a MeshRenderer on the same object shows: "MeshFilter": "SailMesh".
class MeshFilter : public Component {
 public:
  Ref<Mesh> SharedMesh;

  // The new mesh is empty, and belongs to this component.
  Mesh& MakeMesh();

  static void DeclareFields(Framework::Fields<MeshFilter> fields);

 private:
  std::unique_ptr<Mesh> _mesh;
};

}  // namespace Engine
