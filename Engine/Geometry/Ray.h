#pragma once

#include <algorithm>
#include <optional>

#include "Engine/Geometry/Vectors.h"

namespace Engine {

// A line that begins at a point and goes on forever in one direction, such as from the camera through a finger's place.
struct Ray {
  Vector3 Origin;
  Vector3 Direction{0, 0, 1};  // of length 1

  Vector3 At(float distance) const { return Origin + Direction * distance; }
  // `point` is any point of the plane, and `normal` the direction in which it faces. Returns nothing if the ray is
  // parallel to the plane or leads away from it.
  std::optional<float> DistanceToPlane(const Vector3& point, const Vector3& normal) const {
    const float distance = Dot(point - Origin, normal) / Dot(Direction, normal);
    return std::isfinite(distance) && distance >= 0 ? std::optional(distance) : std::nullopt;
  }
};

// A box that isn't turned: its edges are parallel to X, Y and Z.
struct Bounds {
  Vector3 Center, Size;

  Vector3 Min() const { return Center - Size / 2; }
  Vector3 Max() const { return Center + Size / 2; }
  bool Contains(const Vector3& point) const {
    const Vector3 away = (point - Center) * 2;
    return std::abs(away.X) <= Size.X && std::abs(away.Y) <= Size.Y && std::abs(away.Z) <= Size.Z;
  }
  // Makes the box as much larger as needed to contain the point.
  void Encapsulate(const Vector3& point) {
    const Vector3 min = Min(), max = Max();
    const Vector3 low{std::min(min.X, point.X), std::min(min.Y, point.Y), std::min(min.Z, point.Z)};
    const Vector3 high{std::max(max.X, point.X), std::max(max.Y, point.Y), std::max(max.Z, point.Z)};
    *this = {(low + high) / 2, high - low};
  }
  void Encapsulate(const Bounds& other) {
    Encapsulate(other.Min());
    Encapsulate(other.Max());
  }
};

}  // namespace Engine
