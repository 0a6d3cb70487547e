#include "Engine/Geometry/Curve.h"

#include <algorithm>

namespace Engine {

float Curve::At(float time) const {
  const auto next = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
  if (Keys.empty()) return 0;
  if (next == Keys.begin()) return next->Value;
  const Key& from = *std::prev(next);
  if (next == Keys.end()) return from.Value;

  const float length = next->Time - from.Time;
  const float t = (time - from.Time) / length, rest = 1 - t;
  return (1 + 2 * t) * rest * rest * from.Value + t * rest * rest * length * from.Out +
         t * t * (3 - 2 * t) * next->Value - t * t * rest * length * next->In;
}

}  // namespace Engine
