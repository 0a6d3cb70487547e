/*
 * Limits integers and doubles to a range through one shared template.
 */
#include "Orvane.Local.Shared/Descriptions/Arithmetic.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Shared {

namespace {

template <class T>
T ClampBetween(T value, T min, T max) {
  // Checked before the value, so reversed limits throw even when the value would need no change.
  if (min > max) throw Framework::ArgumentError(fmt::format("'{}' cannot be greater than {}.", min, max));
  // A NaN value fails both comparisons and is returned unchanged.
  if (value < min) return min;
  if (value > max) return max;
  return value;
}

}  // namespace

std::int64_t Clamp(std::int64_t value, std::int64_t min, std::int64_t max) {
  return ClampBetween(value, min, max);
}

double Clamp(double value, double min, double max) {
  return ClampBetween(value, min, max);
}

}  // namespace Zendrik::Shared
