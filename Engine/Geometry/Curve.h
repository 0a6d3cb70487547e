#pragma once

#include <vector>

namespace Engine {

// A value that changes smoothly over time, such as the size of a particle during its life. Before the first key, it has
// the first key's value, and after the last key the last one's.
struct Curve {
  struct Key {
    float Time = 0, Value = 0;
    float In = 0, Out = 0;  // its slopes just before and just after the key; 0 is flat

    friend bool operator==(const Key&, const Key&) = default;
  };

  std::vector<Key> Keys;  // ordered by time

  // Both rise from 0 to 1 between the times 0 and 1. Ease begins and ends slowly.
  static Curve Ease() { return {{{0, 0, 0, 0}, {1, 1, 0, 0}}}; }
  static Curve Linear() { return {{{0, 0, 1, 1}, {1, 1, 1, 1}}}; }

  float At(float time) const;  // 0 if the curve has no keys

  friend bool operator==(const Curve&, const Curve&) = default;
};

}  // namespace Engine
