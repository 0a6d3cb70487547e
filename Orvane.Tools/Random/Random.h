#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"

// Randomness for what is seen and for choices of this machine. The rules of the game draw from the player's own
// streams.
namespace Tools {

class Random {
 public:
  // Unlike any other.
  Random();
  // The same seed gives the same numbers.
  explicit Random(std::int64_t seed) : _state(static_cast<std::uint64_t>(seed)) {}

  // A number from 0 to below the end, each as likely; 0 when there is none.
  int Next(int end);

 private:
  std::uint64_t _state;
};

// One element; an empty list throws an IndexError. The generator offers Next as above.
template <class Generator, class List>
auto& GetRandom(Generator& random, List& list) {
  const auto index = static_cast<std::size_t>(random.Next(static_cast<int>(list.size())));
  if (index >= list.size()) throw Framework::IndexError();
  return list[index];
}

template <class Generator, class List>
void Shuffle(Generator& random, List& list) {
  for (std::size_t i = list.size(); i > 1; --i) {
    using std::swap;
    swap(list[i - 1], list[static_cast<std::size_t>(random.Next(static_cast<int>(i)))]);
  }
}

}  // namespace Tools
