#pragma once

#include <algorithm>

#include "Engine/Geometry/Vectors.h"

namespace Engine {

// An upright rectangle, from its lower left to its upper right corner.
struct Rect {
  Vector2 Min, Max;

  float Width() const { return Max.X - Min.X; }
  float Height() const { return Max.Y - Min.Y; }
  Vector2 Size() const { return Max - Min; }
  Vector2 Center() const { return (Min + Max) / 2; }
  // (0, 0) is Min and (1, 1) is Max.
  Vector2 At(Vector2 share) const { return Min + Size() * share; }
  bool Contains(Vector2 point) const {
    return point.X >= Min.X && point.X < Max.X && point.Y >= Min.Y && point.Y < Max.Y;
  }
  bool Overlaps(const Rect& other) const {
    return Min.X < other.Max.X && other.Min.X < Max.X && Min.Y < other.Max.Y && other.Min.Y < Max.Y;
  }
  // Has no size where they don't overlap.
  Rect Intersection(const Rect& other) const {
    const Vector2 min{std::max(Min.X, other.Min.X), std::max(Min.Y, other.Min.Y)};
    return {min, {std::max(min.X, std::min(Max.X, other.Max.X)), std::max(min.Y, std::min(Max.Y, other.Max.Y))}};
  }

  friend bool operator==(const Rect&, const Rect&) = default;
};

// A distance for each side. Content writes one number for all, [sideways, upright], or [left, top, right, bottom].
struct Sides {
  float Left = 0, Top = 0, Right = 0, Bottom = 0;

  Rect Inside(const Rect& rect) const { return {rect.Min + Vector2{Left, Bottom}, rect.Max - Vector2{Right, Top}}; }
  Rect Around(const Rect& rect) const { return {rect.Min - Vector2{Left, Bottom}, rect.Max + Vector2{Right, Top}}; }

  friend bool operator==(const Sides&, const Sides&) = default;
};

}  // namespace Engine
