#pragma once

#include "Engine/Geometry/Vectors.h"

// Where something is, how it is turned and how large it is.
namespace Engine {

// A rotation, as a unit quaternion.
struct Rotation {
  float X = 0, Y = 0, Z = 0, W = 1;

  // Degrees about Z first, then X, then Y.
  static Rotation FromEuler(const Vector3& degrees);
  static Rotation AboutAxis(const Vector3& axis, float degrees);
  // Z looks forward and Y as far up as that allows; without a direction, no rotation.
  static Rotation Looking(const Vector3& forward, const Vector3& up = {0, 1, 0});
  static Rotation Slerp(const Rotation& from, const Rotation& to, float share);

  Vector3 ToEuler() const;
  Rotation Inverse() const { return {-X, -Y, -Z, W}; }

  friend bool operator==(const Rotation&, const Rotation&) = default;
  // The right one first, then the left one.
  friend Rotation operator*(const Rotation& a, const Rotation& b);
  friend Vector3 operator*(const Rotation& rotation, const Vector3& vector);
};

struct Placement {
  Vector3 Position;
  Engine::Rotation Rotation;
  Vector3 Scale{1, 1, 1};

  friend bool operator==(const Placement&, const Placement&) = default;
};

// An affine map: three axes and an origin.
struct Matrix {
  Vector3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1}, Origin;

  Matrix() = default;
  Matrix(const Vector3& x, const Vector3& y, const Vector3& z, const Vector3& origin)
      : X(x), Y(y), Z(z), Origin(origin) {}
  explicit Matrix(const Placement& placement);

  Vector3 Point(const Vector3& point) const { return Direction(point) + Origin; }
  Vector3 Direction(const Vector3& direction) const { return X * direction.X + Y * direction.Y + Z * direction.Z; }
  // What is flattened to nothing by a scale of zero comes back as zero.
  Matrix Inverse() const;

  friend Matrix operator*(const Matrix& a, const Matrix& b) {
    return {a.Direction(b.X), a.Direction(b.Y), a.Direction(b.Z), a.Point(b.Origin)};
  }
};

}  // namespace Engine
