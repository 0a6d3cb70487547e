#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"

// Random numbers for effects on the screen, and for choices that no other machine has to repeat. Don't use them in the
// rules of the game: there, client and server must draw the same numbers, so the player's state has random streams for
// this.
namespace Tools {

class Random {
 public:
  // Each run of the program gets other numbers.
  Random();
  // The same seed always gives the same numbers.
  explicit Random(std::int64_t seed) : _state(static_cast<std::uint64_t>(seed)) {}

  // Returns a number from 0 to end - 1, or 0 if `end` is 0.
  int Next(int end);

 private:
  std::uint64_t _state;
};

// Throws an IndexError if the list is empty. `random` is a Random, or anything else with such a function Next.
template <class Generator, class List>
auto& GetRandom(Generator& random, List& list) {
  const auto index = static_cast<std::size_t>(random.Next(static_cast<int>(list.size())));
  if (index >= list.size()) throw Framework::IndexError();
  return list[index];
}

template <class Generator, class List>
void Shuffle(Generator& random, List& list) {
  // The last place gets a random element of the whole list. Then the place before it gets a random one of the remaining
  // elements, and so on.
  for (std::size_t count = list.size(); count > 1; --count) {
    const auto drawn = static_cast<std::size_t>(random.Next(static_cast<int>(count)));
    using std::swap;
    swap(list[count - 1], list[drawn]);
  }
}

}  // namespace Tools
