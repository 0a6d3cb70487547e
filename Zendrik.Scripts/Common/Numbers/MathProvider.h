#pragma once

#include <cstdint>
#include <type_traits>

namespace Zendrik::Game {

// Calculates with numbers of type T, without ever failing. A whole number divided by 0 gives 0. If a result is too
// large for T, it wraps around: the largest number plus 1 is the smallest.
template <class T>
struct MathProvider {
  static T Value(T a) { return a; }
  static T Add(T a, T b) { return a + b; }
  static T Subtract(T a, T b) { return a - b; }
  static T Multiply(T a, T b) { return a * b; }
  static T Negate(T a) { return -a; }
  static T Divide(T a, T b) {
    if constexpr (std::is_integral_v<T>) {
      // The processor stops the program if a number is divided by 0, or the smallest number by -1. So these two
      // divisions are replaced by a * b: for 0, this gives 0, and for -1, the same as the division.
      if (b == 0 || b == -1) return a * b;
    }
    return a / b;
  }
};
using IntMathProvider = MathProvider<std::int32_t>;
using LongMathProvider = MathProvider<std::int64_t>;
using FloatMathProvider = MathProvider<float>;

}  // namespace Zendrik::Game
