#pragma once

#include <cstddef>
#include <vector>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// A smooth path through some points, which are called knots. Other places on the path are given as a share of its
// length: 0 is its beginning, 0.5 its middle, and 1 its end.
struct Spline {
  // A point through which the path leads. The path arrives from the direction of In and leaves in the direction of Out.
  // Both are relative to Position. A long Out keeps the path in its direction for longer, before it bends to the next
  // knot.
  struct Knot {
    Vector3 Position;
    Vector3 In, Out;

    static void DeclareFields(Framework::Fields<Knot> fields);
  };

  Spline() = default;
  explicit Spline(std::vector<Knot> knots) : _knots(std::move(knots)) {}

  const std::vector<Knot>& Knots() const { return _knots; }
  // Adds a knot at the end. The path has a corner there until Smooth is called.
  void Add(const Vector3& position);
  // Sets the In and Out of each knot, so that the path runs through all knots without corners.
  void Smooth();

  float Length() const;
  // Return the place at this share of the length, and the direction in which the path leads there, with the length 1.
  Vector3 Position(float share) const;
  Vector3 Tangent(float share) const;
  float ShareOfKnot(std::size_t knot) const;
  // Returns the share of the length at which the path comes closest to the point.
  float NearestShare(const Vector3& point) const;

  static void DeclareFields(Framework::Fields<Spline> fields);

 private:
  // A place between two neighbouring knots, which a curve connects.
  struct Place {
    std::size_t Curve = 0;  // the index of the first of the two knots
    float Time = 0;         // 0 at the first knot and 1 at the second; 0.5 is not quite the middle of the way
  };
  Place PlaceAt(float share) const;
  Vector3 Point(Place place) const;
  Vector3 PointOfStep(std::size_t step) const;
  const std::vector<float>& Lengths() const;

  std::vector<Knot> _knots;
  mutable std::vector<float> _lengths;  // how long the path is up to each step; empty until somebody asks
};

// Holds the paths of a scene, such as the path that the player walks. The paths move and turn with their object.
struct SplineContainer : Component {
  std::vector<Spline> Splines;

  Spline InWorld(std::size_t index = 0) const;

  static void DeclareFields(Framework::Fields<SplineContainer> fields);
};

}  // namespace Engine
