#include "Engine/Geometry/Placement.h"

#include <algorithm>
#include <numbers>

namespace Engine {
namespace {

constexpr float RadiansPerDegree = std::numbers::pi_v<float> / 180;

Rotation Normalized(const Rotation& a) {
  const float length = std::sqrt(a.X * a.X + a.Y * a.Y + a.Z * a.Z + a.W * a.W);
  return length > 0 ? Rotation{a.X / length, a.Y / length, a.Z / length, a.W / length} : Rotation{};
}

// The rotation that takes the axes to these, which are at right angles and of length 1.
Rotation FromAxes(const Vector3& x, const Vector3& y, const Vector3& z) {
  if (const float trace = x.X + y.Y + z.Z; trace > 0) {
    const float s = 2 * std::sqrt(trace + 1);
    return {(y.Z - z.Y) / s, (z.X - x.Z) / s, (x.Y - y.X) / s, s / 4};
  }
  if (x.X > y.Y && x.X > z.Z) {
    const float s = 2 * std::sqrt(1 + x.X - y.Y - z.Z);
    return {s / 4, (y.X + x.Y) / s, (z.X + x.Z) / s, (y.Z - z.Y) / s};
  }
  if (y.Y > z.Z) {
    const float s = 2 * std::sqrt(1 + y.Y - x.X - z.Z);
    return {(y.X + x.Y) / s, s / 4, (z.Y + y.Z) / s, (z.X - x.Z) / s};
  }
  const float s = 2 * std::sqrt(1 + z.Z - x.X - y.Y);
  return {(z.X + x.Z) / s, (z.Y + y.Z) / s, s / 4, (x.Y - y.X) / s};
}

}  // namespace

Rotation Rotation::AboutAxis(const Vector3& axis, float degrees) {
  const float half = degrees * RadiansPerDegree / 2;
  const Vector3 imaginary = Engine::Normalized(axis) * std::sin(half);
  return {imaginary.X, imaginary.Y, imaginary.Z, std::cos(half)};
}

Rotation Rotation::FromEuler(const Vector3& degrees) {
  return AboutAxis({0, 1, 0}, degrees.Y) * AboutAxis({1, 0, 0}, degrees.X) * AboutAxis({0, 0, 1}, degrees.Z);
}

Vector3 Rotation::ToEuler() const {
  const Vector3 forward = *this * Vector3{0, 0, 1};
  const float x = std::asin(std::clamp(-forward.Y, -1.0f, 1.0f));
  float y, z;
  if (std::abs(forward.Y) < 0.999999f) {
    y = std::atan2(forward.X, forward.Z);
    const Vector3 up = *this * Vector3{0, 1, 0}, right = *this * Vector3{1, 0, 0};
    z = std::atan2(right.Y, up.Y);
  } else {  // looking straight up or down, Y and Z turn about the same axis
    const Vector3 right = *this * Vector3{1, 0, 0};
    y = std::atan2(-right.Z, right.X);
    z = 0;
  }
  return Vector3{x, y, z} / RadiansPerDegree;
}

Rotation Rotation::Looking(const Vector3& forward, const Vector3& up) {
  const Vector3 z = Engine::Normalized(forward);
  if (z == Vector3{}) return {};
  Vector3 x = Cross(up, z);
  if (Dot(x, x) < 1e-12f) x = Cross(std::abs(z.Y) < 0.9f ? Vector3{0, 1, 0} : Vector3{0, 0, z.Y > 0 ? -1.0f : 1.0f}, z);
  x = Engine::Normalized(x);
  return FromAxes(x, Cross(z, x), z);
}

Rotation Rotation::Slerp(const Rotation& from, const Rotation& to, float share) {
  const float dot = from.X * to.X + from.Y * to.Y + from.Z * to.Z + from.W * to.W;
  const float angle = std::acos(std::min(std::abs(dot), 1.0f));
  float a = 1 - share, b = share;
  if (angle > 1e-3f) {
    a = std::sin(a * angle) / std::sin(angle);
    b = std::sin(b * angle) / std::sin(angle);
  }
  if (dot < 0) b = -b;
  return Normalized(
      Rotation{from.X * a + to.X * b, from.Y * a + to.Y * b, from.Z * a + to.Z * b, from.W * a + to.W * b});
}

Rotation operator*(const Rotation& a, const Rotation& b) {
  return {a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y, a.W * b.Y - a.X * b.Z + a.Y * b.W + a.Z * b.X,
          a.W * b.Z + a.X * b.Y - a.Y * b.X + a.Z * b.W, a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z};
}

Vector3 operator*(const Rotation& rotation, const Vector3& vector) {
  const Vector3 axis{rotation.X, rotation.Y, rotation.Z};
  const Vector3 twice = Cross(axis, vector) * 2;
  return vector + twice * rotation.W + Cross(axis, twice);
}

Matrix::Matrix(const Placement& placement)
    : X(placement.Rotation * Vector3{placement.Scale.X, 0, 0}),
      Y(placement.Rotation * Vector3{0, placement.Scale.Y, 0}),
      Z(placement.Rotation * Vector3{0, 0, placement.Scale.Z}),
      Origin(placement.Position) {}

Matrix Matrix::Inverse() const {
  const float determinant = Dot(X, Cross(Y, Z));
  if (determinant == 0) return {{}, {}, {}, {}};
  const Vector3 a = Cross(Y, Z) / determinant, b = Cross(Z, X) / determinant, c = Cross(X, Y) / determinant;
  const Matrix inverse{{a.X, b.X, c.X}, {a.Y, b.Y, c.Y}, {a.Z, b.Z, c.Z}, {}};
  return {inverse.X, inverse.Y, inverse.Z, -inverse.Direction(Origin)};
}

}  // namespace Engine
