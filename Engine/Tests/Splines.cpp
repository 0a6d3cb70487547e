/*
 * Builds splines from knots and compares their lengths, places and directions with values worked
 * out by hand. A knot lists its position, then its handles towards the knots before and after it,
 * relative to that position. Places are asked for as shares of the whole length, from 0 to 1.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "Engine/Objects/World.h"
#include "Engine/Splines/Spline.h"

namespace Engine {
namespace {

void ExpectNear(const Vector3& found, const Vector3& expected) {
  EXPECT_LT(Distance(found, expected), 0.01f) << found.X << ", " << found.Y << ", " << found.Z;
}

TEST(Spline, PlacesAreSharesOfTheLength) {
  // A quarter of a circle about (0, 0), then a straight line whose knots have no tangents.
  const float k = 0.5523f;
  const Spline spline{{{{1, 0, 0}, {}, {0, 0, k}}, {{0, 0, 1}, {k, 0, 0}, {}}, {{-3, 0, 1}, {}, {}}}};
  const float quarter = std::acos(-1.0f) / 2, length = quarter + 3;
  EXPECT_NEAR(spline.Length(), length, 0.01f);
  const float half = std::sqrt(0.5f);
  // `Way` is a distance; the first and last cases lie beyond the ends and must give the ends. A
  // quarter along the straight part is 0.75, while a curve parameter of 1/4 would lead only to
  // 0.47, so confusing the two shows.
  const struct {
    float Way;
    Vector3 Position, Tangent;
  } cases[] = {{-1, {1, 0, 0}, {0, 0, 1}},
               {quarter / 2, {half, 0, half}, {-half, 0, half}},
               {quarter + 0.75f, {-0.75f, 0, 1}, {-1, 0, 0}},
               {length, {-3, 0, 1}, {-1, 0, 0}},
               {length + 1, {-3, 0, 1}, {-1, 0, 0}}};
  for (const auto& [way, position, tangent] : cases) {
    ExpectNear(spline.Position(way / length), position);
    ExpectNear(spline.Tangent(way / length), tangent);
  }
  ExpectNear(Spline().Position(0.5f), {});
  ExpectNear(Spline{{{{1, 2, 3}, {}, {}}}}.Position(0.5f), {1, 2, 3});
}

TEST(Spline, LeadsSmoothlyThroughItsKnots) {
  Spline spline;
  for (const Vector3& position : {Vector3{0, 0, 0}, {0, 0, 4}}) spline.Add(position);
  EXPECT_NEAR(spline.Length(), 4, 0.001f);
  spline.Add({4, 0, 4});
  spline.Smooth();
  EXPECT_GT(spline.Length(), 8);
  EXPECT_NEAR(spline.ShareOfKnot(1), 0.5f, 0.001f);
  EXPECT_EQ(spline.ShareOfKnot(2), 1);
  ExpectNear(spline.Position(0.5f), {0, 0, 4});
  ExpectNear(spline.Tangent(0.5f), Normalized(Vector3{1, 0, 1}));
  // The curve lies in the plane Y = 0, so a shift along Y doesn't change which point is nearest.
  EXPECT_NEAR(spline.NearestShare(spline.Position(0.3f) + Vector3{0, 2, 0}), 0.3f, 0.001f);
}

TEST(Spline, LiesWhereItsObjectIs) {
  World world;
  Object& object = world.FirstScene().Add("path");
  object.SetLocal({{0, 5, 0}, Rotation::FromEuler({0, 90, 0}), {2, 2, 2}});
  auto& container = object.Add<SplineContainer>();
  container.Splines = {Spline({{{0, 0, 0}, {}, {}}, {{0, 0, 1}, {}, {}}})};
  const Spline inWorld = container.InWorld();
  EXPECT_NEAR(inWorld.Length(), 2, 0.001f);
  // (0, 0, 1) is scaled to (0, 0, 2), turned to (2, 0, 0) and then moved up by 5.
  ExpectNear(inWorld.Position(1), {2, 5, 0});
}

}  // namespace
}  // namespace Engine
