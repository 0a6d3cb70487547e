#pragma once

#include <cstdint>

// The operations of the rules that C++ leaves undefined for some numbers. (Sums and products wrap, by the build's
// flags.)
namespace Zendrik::Shared {

// Toward zero; 0 for a divisor of 0.
constexpr std::int64_t Divide(std::int64_t dividend, std::int64_t divisor) {
  return divisor == 0 ? 0 : divisor == -1 ? -dividend : dividend / divisor;
}

// With the sign of the dividend; the dividend for a divisor of 0.
constexpr std::int64_t Remainder(std::int64_t dividend, std::int64_t divisor) {
  return dividend - Divide(dividend, divisor) * divisor;
}

// A maximum below the minimum throws an ArgumentError.
std::int64_t Clamp(std::int64_t value, std::int64_t min, std::int64_t max);
double Clamp(double value, double min, double max);

}  // namespace Zendrik::Shared
