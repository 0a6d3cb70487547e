// Two surfaces of different colours in one plane flicker as soon as anything moves.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

#include "Engine/Application/Application.h"
#include "Engine/Content/ContentIndex.h"
#include "Engine/Rendering/RenderQueue.h"
#include "Engine/Rendering/Shapes.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Zendrik.Scripts/World/Characters/BodyParts.h"

namespace Zendrik::Game {
namespace {

using Engine::Drawn;
using Engine::Vector3;

// The greatest distance between two planes that still count as one. Fights also steps three times
// as far off a surface to see whether it is covered.
constexpr float HairsBreadth = 0.0015f;
constexpr float SeenFromBelow = -0.3f;   // nobody looks that way
constexpr float LeastOverlap = 0.0004f;  // of an area, in square units

// Normal has length 1 and follows from the order of the corners. Holds takes it to point outwards,
// so a mesh has to list its corners accordingly.
struct Face {
  std::array<Vector3, 3> Corners;
  Vector3 Normal;
};

// What is drawn at once, as the faces that it is made of.
class Solid {
 public:
  explicit Solid(const Drawn& drawn) : Color(drawn.Surface.Color) {
    const std::vector<int>& triangles = drawn.Mesh->Triangles;
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
      Face face;
      for (int corner = 0; corner < 3; ++corner) {
        face.Corners[corner] = drawn.ToWorld.Point(drawn.Mesh->Vertices[triangles[i + corner]]);
        Least = Min(Least, face.Corners[corner]);
        Most = Max(Most, face.Corners[corner]);
      }
      const Vector3 across = Cross(face.Corners[1] - face.Corners[0], face.Corners[2] - face.Corners[0]);
      // The length of the cross product is twice the triangle's area. Without an area there is no
      // direction for Normal, and Holds would test against a meaningless plane. The corners still
      // count for the bounds.
      if (Length(across) < 1e-6f) continue;
      face.Normal = Normalized(across);
      Faces.push_back(face);
    }
  }

  // For round and angular ones alike, as long as they have no hollow. One without any volume covers nothing.
  bool Holds(const Vector3& point) const {
    // The point must lie behind the plane of each face, so one on the surface itself isn't held.
    return Faces.size() > 2 &&
           std::ranges::all_of(Faces, [&](const Face& face) { return Dot(face.Normal, point - face.Corners[0]) < 0; });
  }
  bool Touches(const Solid& other) const {
    // Compares only the boxes around both solids, which spares Fights many comparisons of faces.
    // Between edges at 1 and 1.001 the gap is 0.001, which HairsBreadth still allows.
    const Vector3 low = Max(Least, other.Least), high = Min(Most, other.Most);
    return low.X <= high.X + HairsBreadth && low.Y <= high.Y + HairsBreadth && low.Z <= high.Z + HairsBreadth;
  }

  std::vector<Face> Faces;
  Engine::Color Color;
  // The bounds start inside out, so that the first corner replaces them. A solid without triangles
  // keeps them and touches nothing.
  Vector3 Least{1e9f, 1e9f, 1e9f}, Most{-1e9f, -1e9f, -1e9f};

 private:
  static Vector3 Min(const Vector3& a, const Vector3& b) {
    return {std::min(a.X, b.X), std::min(a.Y, b.Y), std::min(a.Z, b.Z)};
  }
  static Vector3 Max(const Vector3& a, const Vector3& b) {
    return {std::max(a.X, b.X), std::max(a.Y, b.Y), std::max(a.Z, b.Z)};
  }
};

// The corners of what two faces in one plane have in common.
std::vector<Vector3> Common(const Face& one, const Face& other) {
  // Starts with the whole of one face and cuts off, edge by edge, what lies outside the other. The
  // result is convex, and empty if nothing is left.
  std::vector<Vector3> shape(one.Corners.begin(), one.Corners.end());
  for (int edge = 0; edge < 3 && !shape.empty(); ++edge) {
    const Vector3 from = other.Corners[edge];
    // Points from the edge towards the third corner, whichever way round the corners go, since
    // Normal comes from the same order.
    const Vector3 inwards = Cross(other.Normal, other.Corners[(edge + 1) % 3] - from);
    std::vector<Vector3> rest;
    for (std::size_t i = 0; i < shape.size(); ++i) {
      const Vector3 &here = shape[i], &next = shape[(i + 1) % shape.size()];
      const float a = Dot(inwards, here - from), b = Dot(inwards, next - from);
      if (a >= 0) rest.push_back(here);
      // Only one of a and b is negative here, so a - b can't be 0. With a = 1 and b = -3 the new
      // corner lies a quarter of the way to next. If a is 0, the same corner is added twice, which
      // adds no area.
      if ((a < 0) != (b < 0)) rest.push_back(here + (next - here) * (a / (a - b)));
    }
    shape = std::move(rest);
  }
  return shape;
}

float Area(const std::vector<Vector3>& shape) {
  // Adds up the triangles that fan out from the first corner, which is only right for convex
  // shapes, such as those from Common. Fewer than three corners give 0.
  float area = 0;
  for (std::size_t i = 2; i < shape.size(); ++i)
    area += Length(Cross(shape[i - 1] - shape[0], shape[i] - shape[0])) / 2;
  return area;
}

std::string ToText(const Engine::Color& color) {
  const auto byte = [](float share) { return static_cast<int>(std::lround(share * 255)); };
  return fmt::format("#{:02X}{:02X}{:02X}", byte(color.R), byte(color.G), byte(color.B));
}

// Tells the first place of each pair that shows.
std::vector<std::string> Fights(const Engine::RenderQueue& queue) {
  std::vector<Solid> solids;
  for (const Drawn& drawn : queue.Opaque()) solids.emplace_back(drawn);
  const auto isSeen = [&](const Vector3& point) {
    return std::ranges::none_of(solids, [&](const Solid& solid) { return solid.Holds(point); });
  };
  const auto find = [&](const Solid& one, const Solid& other) -> std::optional<std::string> {
    for (const Face& face : one.Faces) {
      for (const Face& near : other.Faces) {
        // The faces must look the same way, to within about 0.8 degrees. Where one box stands on
        // another, the faces that meet look in opposite directions and don't count.
        if (face.Normal.Y < SeenFromBelow || Dot(face.Normal, near.Normal) < 0.9999f) continue;
        if (std::abs(Dot(face.Normal, near.Corners[0] - face.Corners[0])) > HairsBreadth) continue;
        const std::vector<Vector3> shape = Common(face, near);
        if (Area(shape) < LeastOverlap) continue;
        Vector3 middle;
        for (const Vector3& corner : shape) middle = middle + corner / static_cast<float>(shape.size());
        for (const Vector3& corner : shape) {
          // Pulls the corner a fifth of the way to the middle, so that the point lies within the
          // common area and not on its rim. The test then lifts it by 0.0045, clear of both
          // planes, which are at most 0.0015 apart. One uncovered point is enough.
          const Vector3 point = middle + (corner - middle) * 0.8f;
          if (!isSeen(point + face.Normal * (3 * HairsBreadth))) continue;
          return fmt::format("{} and {} at {:.3f}, {:.3f}, {:.3f}, facing {:.1f}, {:.1f}, {:.1f}", ToText(one.Color),
                             ToText(other.Color), point.X, point.Y, point.Z, face.Normal.X, face.Normal.Y,
                             face.Normal.Z);
        }
      }
    }
    return std::nullopt;
  };
  std::vector<std::string> found;
  for (std::size_t i = 0; i < solids.size(); ++i) {
    // Takes each pair once and reports at most one place for it, however many faces the two share.
    for (std::size_t j = 0; j < i; ++j) {
      if (solids[i].Color == solids[j].Color || !solids[i].Touches(solids[j])) continue;
      if (const auto place = find(solids[i], solids[j])) found.push_back(*place);
    }
  }
  return found;
}

// An inactive object is left out with everything below it, and so are components other than these
// three kinds.
void Draw(const Engine::Object& object, Engine::RenderQueue& queue) {
  if (!object.IsActive()) return;
  for (const auto& component : object.Components()) {
    const Engine::Component* const shown = component.get();
    if (dynamic_cast<const Engine::MeshRenderer*>(shown) || dynamic_cast<const Engine::Shapes::Solids*>(shown) ||
        dynamic_cast<const Engine::FigureRenderer*>(shown))
      dynamic_cast<const Engine::Renderer&>(*shown).Draw(queue, object.ToWorld());
  }
  for (const auto& child : object.Children()) Draw(*child, queue);
}

void ExpectNoFights(const std::string& name, const Engine::Object& object) {
  Engine::RenderQueue queue;
  Draw(object, queue);
  for (const std::string& place : Fights(queue)) ADD_FAILURE() << name << " " << place;
}

TEST(Surfaces, ThatFightAreFoundWhereTheyShow) {
  // With the depth 1, the red and green boxes share more than one plane, but as one pair they give
  // one result. The blue box around both hides it. The depth 1.02 moves the green faces off the
  // red ones by more than HairsBreadth.
  for (const auto& [depth, isCovered, fights] :
       std::initializer_list<std::tuple<float, bool, std::size_t>>{{1, false, 1}, {1, true, 0}, {1.02f, false, 0}}) {
    Engine::RenderQueue queue;
    const auto add = [&](const Engine::Color& color, const Vector3& size) {
      queue.Add(Engine::Mesh::Of(Engine::Shape::Box), Engine::Matrix(Engine::Placement{{}, {}, size}),
                {.Color = color});
    };
    add({1, 0, 0, 1}, {2, 1, 1});
    add({0, 1, 0, 1}, {1, 2, depth});
    if (isCovered) add({0, 0, 1, 1}, {3, 3, 3});
    EXPECT_EQ(Fights(queue).size(), fights) << depth << isCovered;
  }
}

TEST(Surfaces, OfDifferentColoursLieInNoCommonPlane) {
  const Engine::TemporaryFolder data;
  Engine::Application application({data, "Content"});
  const auto* const skeleton = dynamic_cast<Engine::Object*>(application.Assets().LoadForGood("Skeleton"));
  ASSERT_TRUE(skeleton);
  // Each call dresses a new body with its own copy of the skeleton, so that looks from earlier
  // calls can't take part.
  const auto expectNone = [&](const std::string& name, std::initializer_list<Ref<Engine::FigureMesh>> looks) {
    Engine::Object body("Body");
    body.AddChild(skeleton->Clone()).SetName("Hips");
    for (const Ref<Engine::FigureMesh>& look : looks) body.Add<Engine::FigureRenderer>().SharedMesh = look;
    ExpectNoFights(name, body);
  };
  std::vector<const CharacterBodyPartResourcesAsset*> clothes;
  const Engine::ContentIndex index("Content");
  for (const auto& [address, entry] : index.Entries()) {
    if (entry.Path.extension() != ".json") continue;
    Engine::Entity* const asset = application.Assets().LoadForGood(address);
    if (const auto* const part = dynamic_cast<CharacterBodyPartResourcesAsset*>(asset)) clothes.push_back(part);
    if (auto* const look = dynamic_cast<Engine::FigureMesh*>(asset)) expectNone(address, {look});
    const auto* const object = dynamic_cast<Engine::Object*>(asset);
    if (object && !object->Rectangle()) ExpectNoFights(address, *object);
  }

  // Any item goes with any other.
  ASSERT_GT(clothes.size(), 20);
  for (const auto* one : clothes) {
    for (const auto* other : clothes) {
      // The comparison takes two items in one order only, and never two with the same Part.
      if (one->Part < other->Part) expectNone(one->Name() + " with " + other->Name(), {one->PartMesh, other->PartMesh});
    }
  }
}

}  // namespace
}  // namespace Zendrik::Game
