#include <array>
#include <numbers>

#include "Engine/Rendering/Mesh.h"

namespace Engine {
namespace {

constexpr int RoundSides = 16;
constexpr int SphereSides = 12;
constexpr int SphereRings = 8;

// A point of the outline that is turned about Y, with the direction that it faces.
struct OutlinePoint {
  Vector2 Place, Normal;  // outwards and upwards
  float Alpha = 1;
};

// A flat face; its corners go round clockwise, from the lower left one of a picture.
void AddFace(Mesh& mesh, std::initializer_list<Vector3> corners) {
  const int first = static_cast<int>(mesh.Vertices.size());
  const Vector3* const at = corners.begin();
  const Vector3 normal = Normalized(Cross(at[1] - at[0], at[2] - at[0]));
  constexpr Vector2 uvs[] = {{0, 1}, {0, 0}, {1, 0}, {1, 1}};
  for (int i = 0; i < static_cast<int>(corners.size()); ++i) {
    mesh.Vertices.push_back(at[i] / 2);
    mesh.Normals.push_back(normal);
    mesh.Uvs.push_back(uvs[i]);
    if (i >= 2) mesh.Triangles.insert(mesh.Triangles.end(), {first, first + i - 1, first + i});
  }
}

// The outline runs upwards on the outside.
void AddTurned(Mesh& mesh, const std::vector<OutlinePoint>& outline, int sides = RoundSides) {
  const int first = static_cast<int>(mesh.Vertices.size());
  for (const OutlinePoint& point : outline) {
    for (int side = 0; side < sides; ++side) {
      const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(side) / static_cast<float>(sides);
      const float x = std::cos(angle), z = std::sin(angle);
      const Vector3 vertex{x * point.Place.X, point.Place.Y, z * point.Place.X};
      mesh.Vertices.push_back(vertex);
      mesh.Normals.push_back(Normalized(Vector3{x * point.Normal.X, point.Normal.Y, z * point.Normal.X}));
      mesh.Uvs.push_back({0.5f + vertex.X, 0.5f - vertex.Z});
      mesh.Colors.push_back({1, 1, 1, point.Alpha});
    }
  }
  for (int ring = 0; ring + 1 < static_cast<int>(outline.size()); ++ring) {
    for (int side = 0; side < sides; ++side) {
      const int a = first + ring * sides + side, b = first + ring * sides + (side + 1) % sides;
      if (outline[ring].Place.X > 0) mesh.Triangles.insert(mesh.Triangles.end(), {a, a + sides, b});
      if (outline[ring + 1].Place.X > 0) mesh.Triangles.insert(mesh.Triangles.end(), {b, a + sides, b + sides});
    }
  }
}

void AddSphere(Mesh& mesh) {
  std::vector<OutlinePoint> outline;
  for (int ring = 0; ring <= SphereRings; ++ring) {
    const float angle = std::numbers::pi_v<float> * static_cast<float>(ring) / SphereRings;
    const Vector2 normal{ring % SphereRings == 0 ? 0 : std::sin(angle), -std::cos(angle)};
    outline.push_back({normal / 2, normal});
  }
  AddTurned(mesh, outline, SphereSides);
}

// A ring of round section, or the first part of it, around the axis.
void AddTube(Mesh& mesh, float share, const Vector3& second, const Vector3& axis) {
  constexpr int steps = 2 * RoundSides, sides = 8;
  constexpr float thickness = 0.2f, turn = 2 * std::numbers::pi_v<float>;
  for (int step = 0; step <= steps; ++step) {
    const float angle = turn * share * static_cast<float>(step) / steps;
    const Vector3 out = Vector3{std::cos(angle), 0, 0} + second * std::sin(angle);
    for (int side = 0; side <= sides; ++side) {
      const float around = turn * static_cast<float>(side) / sides;
      const Vector3 normal = out * std::cos(around) + axis * std::sin(around);
      mesh.Vertices.push_back(out * ((1 - thickness) / 2) + normal * (thickness / 2));
      mesh.Normals.push_back(normal);
      mesh.Uvs.push_back({static_cast<float>(step) / steps, static_cast<float>(side) / sides});
      if (step == steps || side == sides) continue;
      const int a = step * (sides + 1) + side, c = a + sides + 1;
      mesh.Triangles.insert(mesh.Triangles.end(), {a, a + 1, c, a + 1, c + 1, c});
    }
  }
}

void Build(Mesh& mesh, Shape shape) {
  // The corners of the cube: left or right, down or up, near or far.
  constexpr Vector3 ldn{-1, -1, -1}, lun{-1, 1, -1}, run{1, 1, -1}, rdn{1, -1, -1};
  constexpr Vector3 ldf{-1, -1, 1}, luf{-1, 1, 1}, ruf{1, 1, 1}, rdf{1, -1, 1};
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
  // Never destroyed: the table of what lives may go first.
  static auto& meshes = *new std::array<Mesh, static_cast<std::size_t>(Engine::Shape::Quad) + 1>;
  Mesh& mesh = meshes.at(static_cast<std::size_t>(shape));
  if (mesh.Vertices.empty()) Build(mesh, shape);
  return mesh;
}

}  // namespace Engine
