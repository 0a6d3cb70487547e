#pragma once

#include <cstdint>
#include <type_traits>

namespace Zendrik::Game {

// Arithmetic that never fails: whole numbers wrap, and divided by 0 they give 0.
template <class T>
struct MathProvider {
  static T Value(T a) { return a; }
  static T Add(T a, T b) { return a + b; }
  static T Subtract(T a, T b) { return a - b; }
  static T Multiply(T a, T b) { return a * b; }
  static T Negate(T a) { return -a; }
  static T Divide(T a, T b) {
    if constexpr (std::is_integral_v<T>) {
      if (b == 0 || b == -1) return a * b;  // the least number divided by -1 would trap
    }
    return a / b;
  }
};
using IntMathProvider = MathProvider<std::int32_t>;
using LongMathProvider = MathProvider<std::int64_t>;
using FloatMathProvider = MathProvider<float>;

}  // namespace Zendrik::Game
