#include "Engine/Splines/Spline.h"

#include <algorithm>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"

namespace Engine {
namespace {

// Lengths are measured along so many straight steps for each curve.
constexpr int Steps = 32;

constexpr float TimeOf(int step) {
  return static_cast<float>(step) / Steps;
}

const Register<SplineContainer> classes;

}  // namespace

void Spline::Knot::DeclareFields(Framework::Fields<Knot> fields) {
  fields("Position", &Knot::Position);
  fields("In", &Knot::In);
  fields("Out", &Knot::Out);
}

void Spline::DeclareFields(Framework::Fields<Spline> fields) {
  fields("Knots", &Spline::Knots);
}

void SplineContainer::DeclareFields(Framework::Fields<SplineContainer> fields) {
  fields("Splines", &SplineContainer::Splines);
}

Vector3 Spline::Point(Place place) const {
  if (Knots.empty()) return {};
  const Knot &from = Knots[place.Curve], &to = Knots[std::min(place.Curve + 1, Knots.size() - 1)];
  const float t = place.Time, s = 1 - t;
  return from.Position * (s * s * s) + (from.Position + from.Out) * (3 * s * s * t) +
         (to.Position + to.In) * (3 * s * t * t) + to.Position * (t * t * t);
}

float Spline::StepLength(std::size_t curve, int step) const {
  return Distance(Point({curve, TimeOf(step)}), Point({curve, TimeOf(step + 1)}));
}

float Spline::Length() const {
  float length = 0;
  for (std::size_t curve = 0; curve + 1 < Knots.size(); ++curve) {
    for (int step = 0; step < Steps; ++step) length += StepLength(curve, step);
  }
  return length;
}

Spline::Place Spline::PlaceAt(float share) const {
  if (Knots.size() < 2) return {};
  float left = std::clamp(share, 0.0f, 1.0f) * Length();
  for (std::size_t curve = 0; curve + 1 < Knots.size(); ++curve) {
    for (int step = 0; step < Steps; ++step) {
      const float length = StepLength(curve, step);
      if (left < length) return {curve, TimeOf(step) + left / length / Steps};
      left -= length;
    }
  }
  return {Knots.size() - 2, 1};
}

Vector3 Spline::Position(float share) const {
  return Point(PlaceAt(share));
}

Vector3 Spline::Tangent(float share) const {
  // Measured over a short way, for the tangents of a knot may have no length.
  const auto [curve, time] = PlaceAt(share);
  const float reach = 0.01f;
  return Normalized(Point({curve, std::min(time + reach, 1.0f)}) - Point({curve, std::max(time - reach, 0.0f)}));
}

Spline SplineContainer::InWorld(std::size_t index) const {
  Spline spline = Splines.at(index);
  const Matrix toWorld = Owner().ToWorld();
  for (Spline::Knot& knot : spline.Knots) {
    knot = {toWorld.Point(knot.Position), toWorld.Direction(knot.In), toWorld.Direction(knot.Out)};
  }
  return spline;
}

}  // namespace Engine
