#pragma once

#include <concepts>
#include <cstdint>
#include <limits>

namespace Framework {

// Returns the number without its fraction: 2 for 2.7, and -2 for -2.7. A number that is too large or too small for T
// becomes the largest or smallest T, and NaN becomes 0.
//
// Use this instead of a static_cast, whose result for such numbers depends on the machine: client and server must get
// the same.
template <std::signed_integral T = std::int64_t>
constexpr T ToInteger(double value) {
  // The first power of two beyond the range is exact as a double; the range's own upper end may not be.
  constexpr double end = -static_cast<double>(std::numeric_limits<T>::min());
  if (value >= end) return std::numeric_limits<T>::max();
  if (value < -end) return std::numeric_limits<T>::min();
  return value == value ? static_cast<T>(value) : T{0};
}

}  // namespace Framework
