#include "Engine/Geometry/Curve.h"

#include <algorithm>

namespace Engine {

float Curve::At(float time) const {
  if (Keys.empty()) return 0;
  const auto next = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
  if (next == Keys.begin()) return next->Value;
  const Key& from = *std::prev(next);
  if (next == Keys.end()) return from.Value;

  // Between two keys, the curve is a polynomial of the third degree, which has the values and the slopes of both keys.
  // It is a sum of four parts, one for each of these values and slopes.
  const float length = next->Time - from.Time;
  const float t = (time - from.Time) / length;  // 0 at the first key, 1 at the second
  const float rest = 1 - t;
  return (1 + 2 * t) * rest * rest * from.Value + t * rest * rest * length * from.Out +
         t * t * (3 - 2 * t) * next->Value - t * t * rest * length * next->In;
}

}  // namespace Engine
