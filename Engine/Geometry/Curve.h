#pragma once

#include <vector>

namespace Engine {

// A value over time, drawn through keys: cubic between two of them, and the end key's value beyond the ends.
struct Curve {
  struct Key {
    float Time = 0, Value = 0;
    float In = 0, Out = 0;  // the slopes before and after the key

    friend bool operator==(const Key&, const Key&) = default;
  };

  std::vector<Key> Keys;  // in the order of their times

  // From (0, 0) to (1, 1), with flat ends or in a straight line.
  static Curve Ease() { return {{{0, 0, 0, 0}, {1, 1, 0, 0}}}; }
  static Curve Linear() { return {{{0, 0, 1, 1}, {1, 1, 1, 1}}}; }

  // 0 without keys.
  float At(float time) const;

  friend bool operator==(const Curve&, const Curve&) = default;
};

}  // namespace Engine
