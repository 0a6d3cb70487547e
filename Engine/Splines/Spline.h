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

  std::vector<Knot> Knots;

  float Length() const;
  Vector3 Position(float share) const;
  // The way that it leads there, of length 1.
  Vector3 Tangent(float share) const;

  static void DeclareFields(Framework::Fields<Spline> fields);

 private:
  struct Place {
    std::size_t Curve = 0;  // between this knot and the next
    float Time = 0;
  };
  Place PlaceAt(float share) const;
  Vector3 Point(Place place) const;
  float StepLength(std::size_t curve, int step) const;
};

// Splines that lie in a scene, placed by their object.
struct SplineContainer : Component {
  std::vector<Spline> Splines;

  Spline InWorld(std::size_t index = 0) const;

  static void DeclareFields(Framework::Fields<SplineContainer> fields);
};

}  // namespace Engine
