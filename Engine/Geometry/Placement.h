#pragma once

#include "Engine/Geometry/Vectors.h"

namespace Engine {

// A quaternion of length 1.
struct Rotation {
  float X = 0, Y = 0, Z = 0, W = 1;

  // Turns by so many degrees about Z first, then about X, then about Y.
  static Rotation FromEuler(const Vector3& degrees);
  static Rotation AboutAxis(const Vector3& axis, float degrees);
  // Returns the rotation of something that looks in the direction `forward`, with its upper side as far towards `up` as
  // possible. If `forward` is zero, nothing is turned.
  static Rotation Looking(const Vector3& forward, const Vector3& up = {0, 1, 0});
  // 0.5 turns half of the way from the first to the second, the shorter way round.
  static Rotation Slerp(const Rotation& from, const Rotation& to, float share);

  // Returns three angles in degrees, from which FromEuler makes this rotation again.
  Vector3 ToEuler() const;
  Rotation Inverse() const { return {-X, -Y, -Z, W}; }

  friend bool operator==(const Rotation&, const Rotation&) = default;
  // a * b turns something by b first, and then by a. rotation * vector returns the turned vector.
  friend Rotation operator*(const Rotation& a, const Rotation& b);
  friend Vector3 operator*(const Rotation& rotation, const Vector3& vector);
};

// All are relative to the object's parent, if it has one.
struct Placement {
  Vector3 Position;
  Engine::Rotation Rotation;
  Vector3 Scale{1, 1, 1};

  friend bool operator==(const Placement&, const Placement&) = default;
};

// Converts positions from one space to another, such as from an object's own coordinates to those of its parent or of
// the world. X, Y and Z say where the object's axes point in the other space, and Origin says where its middle is. If
// matrices are multiplied, the right one is applied first: parentToWorld * objectToParent converts a point of the
// object to the world.
struct Matrix {
  Vector3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1}, Origin;

  Matrix() = default;
  Matrix(const Vector3& x, const Vector3& y, const Vector3& z, const Vector3& origin)
      : X(x), Y(y), Z(z), Origin(origin) {}
  explicit Matrix(const Placement& placement);

  // `Point` takes a place from one space to the other. `Direction` does the same for an arrow, which only has a
  // direction and a length. So it is turned and scaled, but not moved.
  Vector3 Point(const Vector3& point) const { return Direction(point) + Origin; }
  Vector3 Direction(const Vector3& direction) const { return X * direction.X + Y * direction.Y + Z * direction.Z; }
  // If the object is flat because its scale is 0, there is no way back. The result then takes every point to (0, 0, 0).
  Matrix Inverse() const;

  friend Matrix operator*(const Matrix& a, const Matrix& b) {
    return {a.Direction(b.X), a.Direction(b.Y), a.Direction(b.Z), a.Point(b.Origin)};
  }
};

}  // namespace Engine
