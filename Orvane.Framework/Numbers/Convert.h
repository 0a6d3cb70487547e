#pragma once

#include <concepts>
#include <cstdint>
#include <limits>

namespace Framework {

// A floating-point number as an integer, cut toward zero: the one way from doubles to integers. Client and server get
// the same result for every input: what lies outside the range becomes its nearest end, and NaN becomes 0.
template <std::signed_integral T = std::int64_t>
constexpr T ToInteger(double value) {
  // The first power of two beyond the range is exact as a double; the range's own upper end may not be.
  constexpr double end = -static_cast<double>(std::numeric_limits<T>::min());
  if (value >= end) return std::numeric_limits<T>::max();
  if (value < -end) return std::numeric_limits<T>::min();
  return value == value ? static_cast<T>(value) : T{0};
}

}  // namespace Framework
