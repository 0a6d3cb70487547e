#include <array>
#include <numbers>

#include "Engine/Rendering/Mesh.h"

namespace Engine {
namespace {

constexpr int RoundSides = 16;   // a cylinder consists of so many flat sides
constexpr int SphereSides = 12;  // around the sphere
constexpr int SphereRings = 8;   // from its bottom to its top

// Round shapes are made like pots on a potter's wheel: an outline is turned around the Y axis. This is one point of the
// outline.
struct OutlinePoint {
  Vector2 Place;   // X is the distance from the axis, and Y the height
  Vector2 Normal;  // the direction in which the surface faces there, also outwards and upwards
  float Alpha = 1;
};

// Adds a flat face with three or four corners, in clockwise order. If the face shows a picture, the first corner is its
// lower left one. Pass corners of a cube from -1 to 1. They are halved here, so that the cube is 1 long.
void AddFace(Mesh& mesh, std::initializer_list<Vector3> corners) {
  const int first = static_cast<int>(mesh.Vertices.size());
  const Vector3* const at = corners.begin();
  const Vector3 normal = Normalized(Cross(at[1] - at[0], at[2] - at[0]));
  constexpr Vector2 uvs[] = {{0, 1}, {0, 0}, {1, 0}, {1, 1}};
  for (int i = 0; i < static_cast<int>(corners.size()); ++i) {
    mesh.Vertices.push_back(at[i] / 2);
    mesh.Normals.push_back(normal);
    mesh.Uvs.push_back(uvs[i]);

    // Each corner from the third one on makes a triangle with the first corner and the corner before it.
    if (i >= 2) mesh.Triangles.insert(mesh.Triangles.end(), {first, first + i - 1, first + i});
  }
}

// Adds the surface that appears when an outline is turned around the Y axis. For example, a line from the bottom to the
// top becomes the side of a cylinder. If the line went from the top to the bottom, this side could only be seen from
// the inside.
void AddTurned(Mesh& mesh, const std::vector<OutlinePoint>& outline, int sides = RoundSides) {
  // Each point of the outline becomes a ring of vertices.
  const int first = static_cast<int>(mesh.Vertices.size());
  for (const OutlinePoint& point : outline) {
    for (int side = 0; side < sides; ++side) {
      const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(side) / static_cast<float>(sides);
      const float x = std::cos(angle), z = std::sin(angle);
      const Vector3 vertex{x * point.Place.X, point.Place.Y, z * point.Place.X};
      mesh.Vertices.push_back(vertex);
      mesh.Normals.push_back(Normalized(Vector3{x * point.Normal.X, point.Normal.Y, z * point.Normal.X}));
      mesh.Uvs.push_back({0.5f + vertex.X, 0.5f - vertex.Z});  // the picture lies on top
      mesh.Colors.push_back({1, 1, 1, point.Alpha});
    }
  }

  // Connects each ring with the next one. Between two neighbours in a ring and the two vertices above them, there is
  // room for two triangles. If one of the rings is only a point, as at the top of a cone, there is room for one.
  for (int ring = 0; ring + 1 < static_cast<int>(outline.size()); ++ring) {
    for (int side = 0; side < sides; ++side) {
      const int vertex = first + ring * sides + side, neighbour = first + ring * sides + (side + 1) % sides;
      const int above = vertex + sides, aboveNeighbour = neighbour + sides;
      if (outline[ring].Place.X > 0) mesh.Triangles.insert(mesh.Triangles.end(), {vertex, above, neighbour});
      if (outline[ring + 1].Place.X > 0) {
        mesh.Triangles.insert(mesh.Triangles.end(), {neighbour, above, aboveNeighbour});
      }
    }
  }
}

// The outline of a sphere is half a circle.
void AddSphere(Mesh& mesh) {
  std::vector<OutlinePoint> outline;
  for (int ring = 0; ring <= SphereRings; ++ring) {
    const float angle = std::numbers::pi_v<float> * static_cast<float>(ring) / SphereRings;
    const bool isOnAxis = ring % SphereRings == 0;  // the sine may be a tiny bit more than 0 there
    const Vector2 normal{isOnAxis ? 0 : std::sin(angle), -std::cos(angle)};
    outline.push_back({normal / 2, normal});
  }
  AddTurned(mesh, outline, SphereSides);
}

// Adds a tube that is bent into a ring or, if `share` is 0.5, into half a ring. The ring lies in the plane of the X
// axis and `second`: with Z it lies on the ground, and with Y it stands upright. `axis` points through the hole of the
// ring.
void AddTube(Mesh& mesh, float share, const Vector3& second, const Vector3& axis) {
  constexpr int steps = 2 * RoundSides, sides = 8;  // along the tube, and around it
  constexpr float thickness = 0.2f, turn = 2 * std::numbers::pi_v<float>;
  for (int step = 0; step <= steps; ++step) {
    const float angle = turn * share * static_cast<float>(step) / steps;
    const Vector3 out = Vector3{std::cos(angle), 0, 0} + second * std::sin(angle);  // from the middle of the ring
    for (int side = 0; side <= sides; ++side) {
      const float around = turn * static_cast<float>(side) / sides;
      const Vector3 normal = out * std::cos(around) + axis * std::sin(around);
      mesh.Vertices.push_back(out * ((1 - thickness) / 2) + normal * (thickness / 2));
      mesh.Normals.push_back(normal);
      mesh.Uvs.push_back({static_cast<float>(step) / steps, static_cast<float>(side) / sides});

      // Two triangles connect this vertex with the next one along the tube and the next one around it. At the ends,
      // there is no next one.
      if (step == steps || side == sides) continue;
      const int vertex = step * (sides + 1) + side, along = vertex + sides + 1;
      mesh.Triangles.insert(mesh.Triangles.end(), {vertex, vertex + 1, along, vertex + 1, along + 1, along});
    }
  }
}

void Build(Mesh& mesh, Shape shape) {
  // The corners of a cube. Their letters mean left or right, down or up, near or far.
  constexpr Vector3 ldn{-1, -1, -1}, lun{-1, 1, -1}, run{1, 1, -1}, rdn{1, -1, -1};
  constexpr Vector3 ldf{-1, -1, 1}, luf{-1, 1, 1}, ruf{1, 1, 1}, rdf{1, -1, 1};

  // These are for the round shapes: three directions in which a surface can face, and the flat disc that closes a
  // cylinder or a cone at the bottom.
  constexpr Vector2 up{0, 1}, down{0, -1}, out{1, 0};
  const std::vector<OutlinePoint> bottom{{{0, -0.5f}, down}, {{0.5f, -0.5f}, down}};
  switch (shape) {
    case Shape::Box:
      AddFace(mesh, {ldn, lun, run, rdn});
      AddFace(mesh, {rdn, run, ruf, rdf});
      AddFace(mesh, {rdf, ruf, luf, ldf});
      AddFace(mesh, {ldf, luf, lun, ldn});
      AddFace(mesh, {lun, luf, ruf, run});
      return AddFace(mesh, {ldf, ldn, rdn, rdf});
    case Shape::Cylinder:
      AddTurned(mesh, bottom);
      AddTurned(mesh, {{{0.5f, -0.5f}, out}, {{0.5f, 0.5f}, out}});
      return AddTurned(mesh, {{{0.5f, 0.5f}, up}, {{0, 0.5f}, up}});
    case Shape::Cone:
      AddTurned(mesh, bottom);
      return AddTurned(mesh, {{{0.5f, -0.5f}, {1, 0.5f}}, {{0, 0.5f}, {1, 0.5f}}});
    case Shape::Sphere:
      return AddSphere(mesh);
    case Shape::Pyramid:
      for (const auto& [from, to] : {std::pair(ldn, rdn), {rdn, rdf}, {rdf, ldf}, {ldf, ldn}}) {
        AddFace(mesh, {from, {0, 1, 0}, to});
      }
      return AddFace(mesh, {ldf, ldn, rdn, rdf});
    case Shape::Roof:
      AddFace(mesh, {ldn, {0, 1, -1}, rdn});
      AddFace(mesh, {rdf, {0, 1, 1}, ldf});
      AddFace(mesh, {rdn, {0, 1, -1}, {0, 1, 1}, rdf});
      AddFace(mesh, {ldf, {0, 1, 1}, {0, 1, -1}, ldn});
      return AddFace(mesh, {ldf, ldn, rdn, rdf});
    case Shape::Cup:
      AddTurned(mesh, {{{0, -0.5f}, down}, {{0.32f, -0.5f}, down}});
      AddTurned(mesh, {{{0.32f, -0.5f}, {1, -0.18f}}, {{0.5f, 0.5f}, {1, -0.18f}}});
      return AddTurned(mesh, {{{0.5f, 0.5f}, up}, {{0, 0.5f}, up}});
    case Shape::Tire:
      return AddTube(mesh, 1, {0, 0, 1}, {0, 1, 0});
    case Shape::Arch:
      return AddTube(mesh, 0.5f, {0, 1, 0}, {0, 0, -1});
    case Shape::Plane:
      return AddFace(mesh, {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}});
    case Shape::Disc:
      return AddTurned(mesh, {{{0.5f, 0}, up}, {{0, 0}, up}}, 2 * RoundSides);
    case Shape::Ring:
      return AddTurned(mesh, {{{0.5f, 0}, up}, {{0.4f, 0}, up}}, 2 * RoundSides);
    case Shape::Spot:
      return AddTurned(mesh, {{{0.5f, 0}, up, 0}, {{0.3f, 0}, up}, {{0, 0}, up}}, SphereSides);
    case Shape::Quad:
      return AddFace(mesh, {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}});
  }
}

}  // namespace

const Mesh& Mesh::Of(Engine::Shape shape) {
  // The meshes are never destroyed. A mesh that is destroyed removes itself from the list of all entities, but at the
  // end of the program, this list may no longer exist.
  static auto& meshes = *new std::array<Mesh, static_cast<std::size_t>(Engine::Shape::Quad) + 1>;
  Mesh& mesh = meshes.at(static_cast<std::size_t>(shape));
  if (mesh.Vertices.empty()) Build(mesh, shape);
  return mesh;
}

}  // namespace Engine
