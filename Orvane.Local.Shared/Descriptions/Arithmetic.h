#pragma once

#include <cstdint>

// Arithmetic that has a result for all numbers, unlike that of C++, where a division by 0 would end the program. Sums
// and products need no such functions: this project is built so that they wrap around.
namespace Zendrik::Shared {

// Divides, and cuts off the fraction: -7 and 2 give -3. A division by 0 gives 0.
constexpr std::int64_t Divide(std::int64_t dividend, std::int64_t divisor) {
  if (divisor == 0) return 0;
  if (divisor == -1) return -dividend;  // the processor fails to divide the smallest number by -1
  return dividend / divisor;
}

// Returns what Divide leaves over, with the sign of the dividend: -7 and 2 give -1, and -7 and 0 give -7.
constexpr std::int64_t Remainder(std::int64_t dividend, std::int64_t divisor) {
  return dividend - Divide(dividend, divisor) * divisor;
}

// Returns the value, or the nearer limit if it lies outside. Throws an ArgumentError if min is above max.
std::int64_t Clamp(std::int64_t value, std::int64_t min, std::int64_t max);
double Clamp(double value, double min, double max);

}  // namespace Zendrik::Shared
