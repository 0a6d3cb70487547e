#pragma once

namespace Framework {

// The value of operations that have nothing to say.
struct Unit {
  constexpr bool operator==(const Unit&) const = default;
};

}  // namespace Framework
