#include "Engine/Splines/Spline.h"

#include <algorithm>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"

namespace Engine {
namespace {

// To measure the length of a path, the curve between two knots is split into this many straight steps.
constexpr int StepsPerCurve = 32;

// Returns where a step begins on the curve between two knots. 0 is the first knot, and 1 the second, so step 16 begins
// at 0.5.
constexpr float TimeOf(int step) {
  return static_cast<float>(step) / StepsPerCurve;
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

// The path between two knots is a Bézier curve. It leaves the first knot in the direction of its Out, and arrives at
// the next one from the direction of its In.
Vector3 Spline::Point(Place place) const {
  if (_knots.empty()) return {};
  const Knot& from = _knots[place.Curve];
  const Knot& to = _knots[std::min(place.Curve + 1, _knots.size() - 1)];  // a path with a single knot ends there
  const float t = place.Time, s = 1 - t;
  return from.Position * (s * s * s) + (from.Position + from.Out) * (3 * s * s * t) +
         (to.Position + to.In) * (3 * s * t * t) + to.Position * (t * t * t);
}

// Steps are the short straight pieces into which the path is split, counted from its beginning.
Vector3 Spline::PointOfStep(std::size_t step) const {
  return Point({step / StepsPerCurve, TimeOf(static_cast<int>(step % StepsPerCurve))});
}

void Spline::Add(const Vector3& position) {
  _knots.push_back({position, {}, {}});
  _lengths.clear();  // they are out of date
}

void Spline::Smooth() {
  for (std::size_t i = 0; i < _knots.size(); ++i) {
    // The direction of the path at a knot lies in the middle between two directions: from the previous knot to this
    // one, and from this one to the next. For the first and the last knot, there is only one of these directions.
    Knot& knot = _knots[i];
    const std::size_t previous = i > 0 ? i - 1 : i;
    const std::size_t next = std::min(i + 1, _knots.size() - 1);
    const Vector3 before = knot.Position - _knots[previous].Position;
    const Vector3 after = _knots[next].Position - knot.Position;
    const Vector3 direction = Normalized(Normalized(before) + Normalized(after));

    // In and Out are a third as long as the way to the neighbour, because the curves then bend evenly.
    knot.In = direction * (-Engine::Length(before) / 3);
    knot.Out = direction * (Engine::Length(after) / 3);
  }
  _lengths.clear();  // they are out of date
}

// The path is measured in short straight steps. Returns how long it is up to the beginning of each step, and at last
// its whole length.
const std::vector<float>& Spline::Lengths() const {
  if (!_lengths.empty()) return _lengths;  // they were calculated before

  _lengths.push_back(0);
  const std::size_t stepCount = _knots.empty() ? 0 : (_knots.size() - 1) * StepsPerCurve;
  for (std::size_t step = 0; step < stepCount; ++step) {
    _lengths.push_back(_lengths.back() + Distance(PointOfStep(step), PointOfStep(step + 1)));
  }
  return _lengths;
}

float Spline::Length() const {
  return Lengths().back();
}

float Spline::ShareOfKnot(std::size_t knot) const {
  const std::vector<float>& lengths = Lengths();
  const std::size_t step = std::min(knot * StepsPerCurve, lengths.size() - 1);
  return Length() > 0 ? lengths[step] / Length() : 0;
}

// The path is split into short straight steps. Finds the closest place of each step, and takes the best of these
// places.
float Spline::NearestShare(const Vector3& point) const {
  if (Length() <= 0) return 0;
  const std::vector<float>& lengths = Lengths();
  float nearestDistance = INFINITY;
  float nearestLength = 0;  // how long the path is up to the nearest place
  for (std::size_t step = 0; step + 1 < lengths.size(); ++step) {
    const Vector3 from = PointOfStep(step);
    const Vector3 direction = Normalized(PointOfStep(step + 1) - from);
    const float stepLength = lengths[step + 1] - lengths[step];

    // The dot product gives the place on the step's straight line that is nearest to the point.
    const float lengthInStep = std::clamp(Dot(point - from, direction), 0.0f, stepLength);
    const float distance = Distance(point, from + direction * lengthInStep);
    if (distance < nearestDistance) {
      nearestDistance = distance;
      nearestLength = lengths[step] + lengthInStep;
    }
  }
  return nearestLength / Length();
}

// Between two knots, the path is a curve, which is split into short straight steps. Finds the step in which the place
// lies, and then how far it is within this step. The result names the curve, and the place on it from 0 to 1.
Spline::Place Spline::PlaceAt(float share) const {
  if (_knots.size() < 2) return {};
  const std::vector<float>& lengths = Lengths();
  const float length = std::clamp(share, 0.0f, 1.0f) * Length();
  const auto end = std::ranges::upper_bound(lengths, length);                // where the step ends
  if (end == lengths.end()) return {.Curve = _knots.size() - 2, .Time = 1};  // the end of the path

  const auto begin = std::prev(end);
  const auto step = static_cast<std::size_t>(begin - lengths.begin());
  const float shareOfStep = (length - *begin) / (*end - *begin);
  return {.Curve = step / StepsPerCurve,
          .Time = TimeOf(static_cast<int>(step % StepsPerCurve)) + shareOfStep / StepsPerCurve};
}

Vector3 Spline::Position(float share) const {
  return Point(PlaceAt(share));
}

Vector3 Spline::Tangent(float share) const {
  // Compares a point just before the place with one just after it. This always gives a direction, while the formula for
  // the direction of a Bézier curve gives none at a knot whose In and Out are zero.
  constexpr float reach = 0.004f;
  const auto [curve, time] = PlaceAt(share);
  const Vector3 after = Point({curve, std::min(time + reach, 1.0f)});
  const Vector3 before = Point({curve, std::max(time - reach, 0.0f)});
  return Normalized(after - before);
}

// The knots of a path are kept relative to the object.
Spline SplineContainer::InWorld(std::size_t index) const {
  std::vector<Spline::Knot> knots = Splines.at(index).Knots();
  const Matrix toWorld = Owner().ToWorld();
  for (Spline::Knot& knot : knots) {
    knot = {
        .Position = toWorld.Point(knot.Position), .In = toWorld.Direction(knot.In), .Out = toWorld.Direction(knot.Out)};
  }
  return Spline(std::move(knots));
}

}  // namespace Engine
