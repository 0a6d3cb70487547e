#pragma once

#include <bit>
#include <concepts>
#include <cstdint>

namespace Framework {

// How many bits the numbers up to the value take: 0 for 0, 3 for 4 to 7.
template <std::unsigned_integral T>
constexpr int BitSize(T value) {
  return std::bit_width(value);
}

}  // namespace Framework
