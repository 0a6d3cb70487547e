#pragma once

namespace Framework {

// IEither<std::string, Unit> is the result of a function that may fail, but returns nothing if it succeeds.
struct Unit {
  constexpr bool operator==(const Unit&) const = default;
};

}  // namespace Framework
