#pragma once

#include <bit>
#include <concepts>
#include <cstdint>

namespace Framework {

// Returns how many bits are needed to write any number from 0 to this value: 3 for the values 4 to 7, and 0 for 0.
template <std::unsigned_integral T>
constexpr int BitSize(T value) {
  return std::bit_width(value);
}

}  // namespace Framework
