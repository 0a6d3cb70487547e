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
  fields("Knots", &Spline::_knots);
}

void SplineContainer::DeclareFields(Framework::Fields<SplineContainer> fields) {
  fields("Splines", &SplineContainer::Splines);
}

Vector3 Spline::Point(Place place) const {
  if (_knots.empty()) return {};
  const Knot &from = _knots[place.Curve], &to = _knots[std::min(place.Curve + 1, _knots.size() - 1)];
  const float t = place.Time, s = 1 - t;
  return from.Position * (s * s * s) + (from.Position + from.Out) * (3 * s * s * t) +
         (to.Position + to.In) * (3 * s * t * t) + to.Position * (t * t * t);
}

Vector3 Spline::PointOfStep(std::size_t step) const {
  return Point({step / Steps, TimeOf(static_cast<int>(step % Steps))});
}

void Spline::Add(const Vector3& position) {
  _knots.push_back({position, {}, {}});
  _lengths.clear();
}

void Spline::Smooth() {
  for (std::size_t i = 0; i < _knots.size(); ++i) {
    Knot& knot = _knots[i];
    const Vector3 before = knot.Position - _knots[i > 0 ? i - 1 : i].Position;
    const Vector3 after = _knots[std::min(i + 1, _knots.size() - 1)].Position - knot.Position;
    const Vector3 way = Normalized(Normalized(before) + Normalized(after));
    knot.In = way * (-Engine::Length(before) / 3);
    knot.Out = way * (Engine::Length(after) / 3);
  }
  _lengths.clear();
}

const std::vector<float>& Spline::Lengths() const {
  if (_lengths.empty()) {
    _lengths.push_back(0);
    for (std::size_t step = 0; step + Steps < _knots.size() * Steps; ++step) {
      _lengths.push_back(_lengths.back() + Distance(PointOfStep(step), PointOfStep(step + 1)));
    }
  }
  return _lengths;
}

float Spline::Length() const {
  return Lengths().back();
}

float Spline::ShareOfKnot(std::size_t knot) const {
  return Length() > 0 ? _lengths[std::min(knot * Steps, _lengths.size() - 1)] / Length() : 0;
}

float Spline::NearestShare(const Vector3& point) const {
  if (Length() <= 0) return 0;
  float nearest = INFINITY, along = 0;
  for (std::size_t step = 0; step + 1 < _lengths.size(); ++step) {
    const Vector3 from = PointOfStep(step), way = Normalized(PointOfStep(step + 1) - from);
    const float within = std::clamp(Dot(point - from, way), 0.0f, _lengths[step + 1] - _lengths[step]);
    if (const float distance = Distance(point, from + way * within); distance < nearest) {
      nearest = distance;
      along = _lengths[step] + within;
    }
  }
  return along / Length();
}

Spline::Place Spline::PlaceAt(float share) const {
  if (_knots.size() < 2) return {};
  const float along = std::clamp(share, 0.0f, 1.0f) * Length();
  const auto end = std::ranges::upper_bound(_lengths, along);
  if (end == _lengths.end()) return {_knots.size() - 2, 1};
  const auto step = static_cast<std::size_t>(end - _lengths.begin() - 1);
  return {step / Steps, TimeOf(static_cast<int>(step % Steps)) + (along - end[-1]) / (*end - end[-1]) / Steps};
}

Vector3 Spline::Position(float share) const {
  return Point(PlaceAt(share));
}

Vector3 Spline::Tangent(float share) const {
  // Measured over a short way, for the tangents of a knot may have no length.
  const auto [curve, time] = PlaceAt(share);
  const float reach = 0.004f;
  return Normalized(Point({curve, std::min(time + reach, 1.0f)}) - Point({curve, std::max(time - reach, 0.0f)}));
}

Spline SplineContainer::InWorld(std::size_t index) const {
  std::vector<Spline::Knot> knots = Splines.at(index).Knots();
  const Matrix toWorld = Owner().ToWorld();
  for (Spline::Knot& knot : knots) {
    knot = {toWorld.Point(knot.Position), toWorld.Direction(knot.In), toWorld.Direction(knot.Out)};
  }
  return Spline(std::move(knots));
}

}  // namespace Engine
