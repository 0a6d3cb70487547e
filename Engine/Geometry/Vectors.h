#pragma once

#include <cmath>

// Points, directions and colours. Y points up and Z forward.
namespace Engine {

struct Vector2 {
  float X = 0, Y = 0;

  friend bool operator==(Vector2, Vector2) = default;
  friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.X + b.X, a.Y + b.Y}; }
  friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.X - b.X, a.Y - b.Y}; }
  friend Vector2 operator*(Vector2 a, Vector2 b) { return {a.X * b.X, a.Y * b.Y}; }
  friend Vector2 operator*(Vector2 a, float b) { return {a.X * b, a.Y * b}; }
  friend Vector2 operator/(Vector2 a, float b) { return {a.X / b, a.Y / b}; }
  Vector2 operator-() const { return {-X, -Y}; }
  Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  Vector2& operator-=(Vector2 b) { return *this = *this - b; }
};

struct Vector3 {
  float X = 0, Y = 0, Z = 0;

  friend bool operator==(const Vector3&, const Vector3&) = default;
  friend Vector3 operator+(const Vector3& a, const Vector3& b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
  friend Vector3 operator-(const Vector3& a, const Vector3& b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
  friend Vector3 operator*(const Vector3& a, const Vector3& b) { return {a.X * b.X, a.Y * b.Y, a.Z * b.Z}; }
  friend Vector3 operator*(const Vector3& a, float b) { return {a.X * b, a.Y * b, a.Z * b}; }
  friend Vector3 operator/(const Vector3& a, float b) { return {a.X / b, a.Y / b, a.Z / b}; }
  Vector3 operator-() const { return {-X, -Y, -Z}; }
  Vector3& operator+=(const Vector3& b) { return *this = *this + b; }
  Vector3& operator-=(const Vector3& b) { return *this = *this - b; }
};

struct Vector4 {
  float X = 0, Y = 0, Z = 0, W = 0;

  friend bool operator==(const Vector4&, const Vector4&) = default;
  friend Vector4 operator+(const Vector4& a, const Vector4& b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.W + b.W}; }
  friend Vector4 operator-(const Vector4& a, const Vector4& b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z, a.W - b.W}; }
  friend Vector4 operator*(const Vector4& a, float b) { return {a.X * b, a.Y * b, a.Z * b, a.W * b}; }
};

// A pair of whole numbers, such as a range of stages or a size in pixels.
struct IntVector2 {
  int X = 0, Y = 0;

  friend bool operator==(IntVector2, IntVector2) = default;
};

// Each part goes from 0 to 1. A is the opacity: 0 is invisible.
struct Color {
  float R = 1, G = 1, B = 1, A = 1;

  friend bool operator==(const Color&, const Color&) = default;
};

inline float Dot(Vector2 a, Vector2 b) {
  return a.X * b.X + a.Y * b.Y;
}
inline float Dot(const Vector3& a, const Vector3& b) {
  return a.X * b.X + a.Y * b.Y + a.Z * b.Z;
}
inline Vector3 Cross(const Vector3& a, const Vector3& b) {
  return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}

// The functions from here on work for Vector2 and Vector3.
template <class Vector>
float Length(const Vector& a) {
  return std::sqrt(Dot(a, a));
}
template <class Vector>
float Distance(const Vector& a, const Vector& b) {
  return Length(a - b);
}
template <class Vector>
Vector Normalized(const Vector& a) {
  const float length = Length(a);
  return length > 0 ? a / length : Vector{};
}
// 0.5 gives the middle. A share below 0 or above 1 gives a point beyond the ends.
template <class Vector>
Vector Lerp(const Vector& from, const Vector& to, float share) {
  return from + (to - from) * share;
}

}  // namespace Engine
