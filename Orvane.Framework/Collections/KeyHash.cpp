#include "Orvane.Framework/Collections/KeyHash.h"

#include <random>

namespace Framework {

KeyHash::KeyHash() {
  std::random_device random;
  const auto next = [&random] { return std::uint64_t{random()} << 32 | random(); };
  _start = next();
  _factor = next() | 1;
}

}  // namespace Framework
