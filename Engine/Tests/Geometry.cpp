/*
 * Checks rotations, the placement of objects under parents and curves against values worked out by
 * hand. Angles are in degrees.
 */
#include <gtest/gtest.h>

#include "Engine/Geometry/Curve.h"
#include "Engine/Objects/World.h"

namespace Engine {
namespace {

void ExpectNear(const Vector3& one, const Vector3& other) {
  EXPECT_NEAR(Distance(one, other), 0, 1e-3) << one.X << ' ' << one.Y << ' ' << one.Z;
}

TEST(Rotation, TurnsAboutZThenXThenY) {
  ExpectNear(Rotation::FromEuler({0, 90, 0}) * Vector3{0, 0, 1}, {1, 0, 0});
  ExpectNear(Rotation::FromEuler({90, 0, 0}) * Vector3{0, 0, 1}, {0, -1, 0});
  // Shows the order: the turn about Z takes X to Y, then the turn about X takes Y to Z. The other
  // way round the result would be {0, 1, 0}.
  ExpectNear(Rotation::FromEuler({90, 0, 90}) * Vector3{1, 0, 0}, {0, 0, 1});
  // With X at 90 or -90 the turns about Y and Z share an axis; the whole angle is then given as Y,
  // and Z as 0.
  for (const Vector3 degrees :
       {Vector3{30, -120, 45}, Vector3{-89, 10, 170}, Vector3{90, 25, 0}, Vector3{-90, 25, 0}}) {
    ExpectNear(Rotation::FromEuler(degrees).ToEuler(), degrees);
  }
}

TEST(Rotation, LooksAlongADirectionAndGoesTheShortWay) {
  for (const Vector3 forward :
       {Vector3{1, 2, 3}, Vector3{0, 5, 0}, Vector3{0, -5, 0}, Vector3{0, 0, -1}, Vector3{-1, 0, 0}}) {
    const Rotation looking = Rotation::Looking(forward);
    ExpectNear(looking * Vector3{0, 0, 1}, Normalized(forward));
    // Up must not tip over, even for directions straight up or down; the margin is for rounding.
    EXPECT_GE((looking * Vector3{0, 1, 0}).Y, -1e-6);
  }
  // From 350 to 30 is 40 degrees through zero, so halfway is 10; the long way would give 190.
  const Rotation half = Rotation::Slerp(Rotation::FromEuler({0, 350, 0}), Rotation::FromEuler({0, 30, 0}), 0.5f);
  ExpectNear(half.ToEuler(), {0, 10, 0});
}

TEST(Object, KeepsItsPlaceInTheWorldUnderAnotherParent) {
  World world;
  const auto add = [&](const Placement& local) -> Object& {
    Object& object = world.ActiveScene().Add("parent");
    object.SetLocal(local);
    return object;
  };
  Object& one = add({{1, 2, 3}, Rotation::FromEuler({0, 90, 0}), {2, 2, 2}});
  Object& other = add({{-4, 0, 0}, Rotation::FromEuler({20, 0, 60}), {0.5f, 0.5f, 0.5f}});
  Object& child = one.AddChild("child");
  child.SetLocalPosition({0, 0, 1});
  // {0, 0, 1} doubled is {0, 0, 2}, turned {2, 0, 0}, and moved by {1, 2, 3} gives {3, 2, 3}.
  ExpectNear(child.Position(), {3, 2, 3});

  child.SetParent(&other, Keep::WorldPlacement);
  ExpectNear(child.Position(), {3, 2, 3});
  ExpectNear(child.ToWorld().Point({0, 0, 1}), {5, 2, 3});
  child.SetPosition({7, 7, 7});
  child.SetRotation({});
  ExpectNear(child.ToWorld().Point({0, 0, 1}), {7, 7, 9});
  const Placement local = child.Local();
  // Without the Keep argument the local placement stays as it is, and the place in the world may
  // change.
  child.SetParent(nullptr);
  EXPECT_EQ(child.Local(), local);

  child.SetSiblingIndex(0);
  EXPECT_EQ(world.ActiveScene().Roots()[0].get(), &child);
  child.SetSiblingIndex(99);
  // An index past the end is cut to the last of three roots.
  EXPECT_EQ(child.SiblingIndex(), 2u);
  EXPECT_EQ(other.SiblingIndex(), 1u);
}

// Eased values follow 3t² - 2t³: at 0.25 that is 0.1875 - 0.03125 = 0.15625. An empty curve gives
// 0.
TEST(Curve, IsFlatBeyondItsEnds) {
  EXPECT_EQ(Curve().At(1), 0);
  for (const auto& [time, eased, linear] : {std::tuple{-1.0f, 0.0f, 0.0f},
                                            {0.25f, 0.15625f, 0.25f},
                                            {0.5f, 0.5f, 0.5f},
                                            {1.0f, 1.0f, 1.0f},
                                            {9.0f, 1.0f, 1.0f}}) {
    EXPECT_FLOAT_EQ(Curve::Ease().At(time), eased);
    EXPECT_FLOAT_EQ(Curve::Linear().At(time), linear);
  }
}

}  // namespace
}  // namespace Engine
