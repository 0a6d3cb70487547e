#pragma once

#include <array>

#include "Engine/Geometry/Placement.h"

namespace Engine {

// A projective map. Those of cameras take what lies ahead along Z into the cube from -1 to 1.
struct Matrix4 {
  std::array<Vector4, 4> Columns{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};

  Matrix4() = default;
  explicit Matrix4(const Matrix& affine);
  static Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far);
  static Matrix4 Orthographic(float halfHeight, float aspect, float near, float far);

  Vector4 Row(int index) const;
  // The same projection with a plane of the camera's space, a·x + b·y + c·z + d = 0, in place of its near plane.
  Matrix4 WithNearPlane(const Vector4& plane) const;

  friend Vector4 operator*(const Matrix4& matrix, const Vector4& vector);
  friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
};

}  // namespace Engine
