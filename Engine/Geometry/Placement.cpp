#include "Engine/Geometry/Placement.h"

#include <algorithm>
#include <numbers>

namespace Engine {
namespace {

constexpr float RadiansPerDegree = std::numbers::pi_v<float> / 180;

// Rounding errors may have changed the length, which must be 1.
Rotation Normalized(const Rotation& a) {
  const float length = std::sqrt(a.X * a.X + a.Y * a.Y + a.Z * a.Z + a.W * a.W);
  return length > 0 ? Rotation{a.X / length, a.Y / length, a.Z / length, a.W / length} : Rotation{};
}

// Returns the rotation of an object whose axes point in these directions. They must have the length 1 and be at right
// angles to each other.
Rotation FromAxes(const Vector3& x, const Vector3& y, const Vector3& z) {
  // Four formulas give the same result. Each of them calculates one part of the rotation first, and divides by it to
  // get the others. So the formula is chosen whose first part isn't close to 0.
  const float trace = x.X + y.Y + z.Z;
  if (trace > 0) {
    const float fourW = 2 * std::sqrt(trace + 1);
    return {(y.Z - z.Y) / fourW, (z.X - x.Z) / fourW, (x.Y - y.X) / fourW, fourW / 4};
  }
  if (x.X > y.Y && x.X > z.Z) {
    const float fourX = 2 * std::sqrt(1 + x.X - y.Y - z.Z);
    return {fourX / 4, (y.X + x.Y) / fourX, (z.X + x.Z) / fourX, (y.Z - z.Y) / fourX};
  }
  if (y.Y > z.Z) {
    const float fourY = 2 * std::sqrt(1 + y.Y - x.X - z.Z);
    return {(y.X + x.Y) / fourY, fourY / 4, (z.Y + y.Z) / fourY, (z.X - x.Z) / fourY};
  }
  const float fourZ = 2 * std::sqrt(1 + z.Z - x.X - y.Y);
  return {(z.X + x.Z) / fourZ, (z.Y + y.Z) / fourZ, fourZ / 4, (x.Y - y.X) / fourZ};
}

}  // namespace

// By definition, a quaternion holds the axis times the sine of half the angle, and the cosine of half the angle.
Rotation Rotation::AboutAxis(const Vector3& axis, float degrees) {
  const float halfAngle = degrees * RadiansPerDegree / 2;
  const Vector3 scaledAxis = Engine::Normalized(axis) * std::sin(halfAngle);
  return {scaledAxis.X, scaledAxis.Y, scaledAxis.Z, std::cos(halfAngle)};
}

// In a product of rotations, the last one applies first.
Rotation Rotation::FromEuler(const Vector3& degrees) {
  return AboutAxis({0, 1, 0}, degrees.Y) * AboutAxis({1, 0, 0}, degrees.X) * AboutAxis({0, 0, 1}, degrees.Z);
}

// Finds the angles about X, Y and Z by looking at where the turned object's own axes point.
Vector3 Rotation::ToEuler() const {
  const Vector3 forward = *this * Vector3{0, 0, 1};
  const Vector3 right = *this * Vector3{1, 0, 0};
  const float x = std::asin(std::clamp(-forward.Y, -1.0f, 1.0f));  // rounding errors may lead beyond 1

  float y, z;
  if (std::abs(forward.Y) < 0.999999f) {
    const Vector3 up = *this * Vector3{0, 1, 0};
    y = std::atan2(forward.X, forward.Z);
    z = std::atan2(right.Y, up.Y);
  } else {
    // The object looks straight up or down. Turning it about Y then gives the same as turning it about Z, so there are
    // many right answers. This is the one in which Z is 0.
    y = std::atan2(-right.Z, right.X);
    z = 0;
  }
  return Vector3{x, y, z} / RadiansPerDegree;
}

// Returns the rotation of an object that looks in this direction, with its upper side towards `up`.
Rotation Rotation::Looking(const Vector3& forward, const Vector3& up) {
  const Vector3 z = Engine::Normalized(forward);
  if (z == Vector3{}) return {};

  // The X axis points to the side: at right angles to Z and to `up`. If the object looks exactly along `up`, this
  // doesn't say which side. So another direction takes the place of `up`, one that is surely different from Z.
  Vector3 x = Cross(up, z);
  const bool looksAlongUp = Dot(x, x) < 1e-12f;
  if (looksAlongUp) {
    Vector3 otherUp{0, 1, 0};
    // When a head looks straight up, its upper side points back. When it looks down, this side points forward.
    if (std::abs(z.Y) >= 0.9f) otherUp = {0, 0, z.Y > 0 ? -1.0f : 1.0f};
    x = Cross(otherUp, z);
  }
  x = Engine::Normalized(x);

  const Vector3 y = Cross(z, x);
  return FromAxes(x, y, z);
}

Rotation Rotation::Slerp(const Rotation& from, const Rotation& to, float share) {
  const float dot = from.X * to.X + from.Y * to.Y + from.Z * to.Z + from.W * to.W;
  const float angle = std::acos(std::min(std::abs(dot), 1.0f));  // between the two, as seen by a quaternion

  // The result is a mix of both rotations, and `a` and `b` say how much each of them counts. With the plain shares, the
  // object would turn faster in the middle of the way. The sines make its speed even. They aren't needed if both
  // rotations are nearly the same, and would lead to a division by 0.
  float a = 1 - share, b = share;
  if (angle > 1e-3f) {
    a = std::sin(a * angle) / std::sin(angle);
    b = std::sin(b * angle) / std::sin(angle);
  }
  // A quaternion and its negative are the same rotation. The one that is nearer to `from` is used, so that the object
  // turns the shorter way round.
  if (dot < 0) b = -b;
  return Normalized(
      Rotation{from.X * a + to.X * b, from.Y * a + to.Y * b, from.Z * a + to.Z * b, from.W * a + to.W * b});
}

// The product of two quaternions, by definition.
Rotation operator*(const Rotation& a, const Rotation& b) {
  return {a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y, a.W * b.Y - a.X * b.Z + a.Y * b.W + a.Z * b.X,
          a.W * b.Z + a.X * b.Y - a.Y * b.X + a.Z * b.W, a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z};
}

// This gives the same as rotation * vector * rotation.Inverse(), but is faster.
Vector3 operator*(const Rotation& rotation, const Vector3& vector) {
  const Vector3 axis{rotation.X, rotation.Y, rotation.Z};
  const Vector3 twice = Cross(axis, vector) * 2;
  return vector + twice * rotation.W + Cross(axis, twice);
}

// X, Y and Z are the object's axes as its parent sees them: turned and scaled as the placement says.
Matrix::Matrix(const Placement& placement)
    : X(placement.Rotation * Vector3{placement.Scale.X, 0, 0}),
      Y(placement.Rotation * Vector3{0, placement.Scale.Y, 0}),
      Z(placement.Rotation * Vector3{0, 0, placement.Scale.Z}),
      Origin(placement.Position) {}

Matrix Matrix::Inverse() const {
  const float volume = Dot(X, Cross(Y, Z));  // of the box between the three axes
  if (volume == 0) return {{}, {}, {}, {}};  // the object is flat, so there is no way back

  // The vectors a, b and c are the rows of the result. But a Matrix is made of its columns, and the first column
  // consists of the X of a, b and c. The second one consists of their Y, and the third one of their Z.
  const Vector3 a = Cross(Y, Z) / volume, b = Cross(Z, X) / volume, c = Cross(X, Y) / volume;
  const Matrix withoutOrigin{{a.X, b.X, c.X}, {a.Y, b.Y, c.Y}, {a.Z, b.Z, c.Z}, {}};

  // The result must move the Origin of this matrix back to (0, 0, 0).
  return {withoutOrigin.X, withoutOrigin.Y, withoutOrigin.Z, -withoutOrigin.Direction(Origin)};
}

}  // namespace Engine
