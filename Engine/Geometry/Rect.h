#pragma once

#include <algorithm>

#include "Engine/Geometry/Vectors.h"

namespace Engine {

// A rectangle that isn't turned. Min is its lower left corner, and Max its upper right one.
struct Rect {
  Vector2 Min, Max;

  float Width() const { return Max.X - Min.X; }
  float Height() const { return Max.Y - Min.Y; }
  Vector2 Size() const { return Max - Min; }
  Vector2 Center() const { return (Min + Max) / 2; }
  // Returns Min for (0, 0), the middle for (0.5, 0.5), and Max for (1, 1).
  Vector2 At(Vector2 share) const { return Min + Size() * share; }
  bool Contains(Vector2 point) const {
    return point.X >= Min.X && point.X < Max.X && point.Y >= Min.Y && point.Y < Max.Y;
  }
  bool Overlaps(const Rect& other) const {
    return Min.X < other.Max.X && other.Min.X < Max.X && Min.Y < other.Max.Y && other.Min.Y < Max.Y;
  }
  // If the rectangles share nothing, the width or height is 0.
  Rect Intersection(const Rect& other) const {
    const Vector2 min{std::max(Min.X, other.Min.X), std::max(Min.Y, other.Min.Y)};
    return {min, {std::max(min.X, std::min(Max.X, other.Max.X)), std::max(min.Y, std::min(Max.Y, other.Max.Y))}};
  }

  friend bool operator==(const Rect&, const Rect&) = default;
};

// A distance for each side of a rectangle, such as the space around a button's text. In content, it is written as one
// number for all sides, as [left and right, top and bottom], or as [left, top, right, bottom].
struct Sides {
  float Left = 0, Top = 0, Right = 0, Bottom = 0;

  // `Inside` makes a rectangle smaller by these distances, and `Around` makes it larger.
  Rect Inside(const Rect& rect) const { return {rect.Min + Vector2{Left, Bottom}, rect.Max - Vector2{Right, Top}}; }
  Rect Around(const Rect& rect) const { return {rect.Min - Vector2{Left, Bottom}, rect.Max + Vector2{Right, Top}}; }

  friend bool operator==(const Sides&, const Sides&) = default;
};

}  // namespace Engine
