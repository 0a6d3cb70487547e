/*
 * Blends colours and whole numbers for tweens, and finds points on Bézier curves, building the
 * cubic one from two square ones.
 */
#include "Orvane.DataBinding/Tweens/ValueTweens.h"

#include <algorithm>

#include "Orvane.Framework/Numbers/Convert.h"

namespace DataBinding {

Engine::Color Mix(const Engine::Color& from, const Engine::Color& to, float factor) {
  return {Mix(from.R, to.R, factor), Mix(from.G, to.G, factor), Mix(from.B, to.B, factor), Mix(from.A, to.A, factor)};
}

std::int64_t Mix(std::int64_t from, std::int64_t to, float factor) {
  // Large numbers would lose digits as a float, so this is computed in double.
  const double value = static_cast<double>(to - from) * factor + static_cast<double>(from);
  // The cap is applied while the value is still a double, which holds this 15-digit limit exactly.
  return Framework::ToInteger<std::int64_t>(std::min(value, static_cast<double>(MaxPrecisionLong)));
}

Engine::Vector3 SquareSplineDraw3D(const Engine::Vector3& start, const Engine::Vector3& first,
                                   const Engine::Vector3& finish, float time) {
  const float rest = 1 - time;
  // The weights add up to 1: at time 0.5 they are 0.25, 0.5 and 0.25.
  return start * (rest * rest) + first * (2 * time * rest) + finish * (time * time);
}

Engine::Vector3 CubicSplineDraw3D(const Engine::Vector3& start, const Engine::Vector3& first,
                                  const Engine::Vector3& second, const Engine::Vector3& finish, float time) {
  // At time 0.5 the four points weigh 1/8, 3/8, 3/8 and 1/8.
  return Mix(SquareSplineDraw3D(start, first, second, time), SquareSplineDraw3D(first, second, finish, time), time);
}

}  // namespace DataBinding
