#include "Orvane.Framework/Collections/KeyHash.h"

#include <random>

namespace Framework {

KeyHash::KeyHash() {
  std::random_device random;
  const auto draw64Bits = [&random] { return std::uint64_t{random()} << 32 | random(); };
  _start = draw64Bits();
  _factor = draw64Bits() | 1;  // odd, so that multiplying by it never makes two numbers equal
}

}  // namespace Framework
