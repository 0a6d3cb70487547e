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
  // The first number that is too large, such as 2^63. The largest one that fits, 2^63 - 1, has no exact double.
  constexpr double end = -static_cast<double>(std::numeric_limits<T>::min());
  if (value >= end) return std::numeric_limits<T>::max();
  if (value < -end) return std::numeric_limits<T>::min();
  const bool isNan = value != value;
  return isNan ? T{0} : static_cast<T>(value);
}

}  // namespace Framework
