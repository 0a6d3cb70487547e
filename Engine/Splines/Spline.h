#pragma once

#include <cstddef>
#include <vector>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// A smooth path through its knots. Places on it are shares of its length, from 0 to 1.
struct Spline {
  struct Knot {
    Vector3 Position;
    Vector3 In, Out;  // the tangents before and after the knot, as seen from it

    static void DeclareFields(Framework::Fields<Knot> fields);
  };

  Spline() = default;
  explicit Spline(std::vector<Knot> knots) : _knots(std::move(knots)) {}

  const std::vector<Knot>& Knots() const { return _knots; }
  void Add(const Vector3& position);
  // Gives every knot the tangents that lead smoothly from the one before to the one after.
  void Smooth();

  float Length() const;
  Vector3 Position(float share) const;
  // The way that it leads there, of length 1.
  Vector3 Tangent(float share) const;
  float ShareOfKnot(std::size_t knot) const;
  // That of the place which is nearest to the point.
  float NearestShare(const Vector3& point) const;

  static void DeclareFields(Framework::Fields<Spline> fields);

 private:
  struct Place {
    std::size_t Curve = 0;  // between this knot and the next
    float Time = 0;
  };
  Place PlaceAt(float share) const;
  Vector3 Point(Place place) const;
  Vector3 PointOfStep(std::size_t step) const;
  const std::vector<float>& Lengths() const;

  std::vector<Knot> _knots;
  mutable std::vector<float> _lengths;  // up to each step; empty until they are needed
};

// Splines that lie in a scene, placed by their object.
struct SplineContainer : Component {
  std::vector<Spline> Splines;

  Spline InWorld(std::size_t index = 0) const;

  static void DeclareFields(Framework::Fields<SplineContainer> fields);
};

}  // namespace Engine
