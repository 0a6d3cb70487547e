#pragma once

#include <array>

#include "Engine/Geometry/Placement.h"

namespace Engine {

// Says where a camera shows a point. Multiply the matrix by the point, and divide the result by its own W, which makes
// distant things smaller. Then X goes from -1 at the left edge of the picture to 1 at the right one, Y from -1 at the
// lower edge to 1 at the upper one, and Z from -1 for the nearest visible things to 1 for the farthest.
struct Matrix4 {
  std::array<Vector4, 4> Columns{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};

  Matrix4() = default;
  explicit Matrix4(const Matrix& affine);
  // With perspective, the camera sees `verticalDegrees` between the lower and the upper edge of the picture. An
  // orthographic camera shows things equally large at any distance, and sees `halfHeight` above and below its middle.
  // `aspect` is the width of the picture divided by its height.
  static Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far);
  static Matrix4 Orthographic(float halfHeight, float aspect, float near, float far);

  Vector4 Row(int index) const;
  // Returns the same projection, except that only what lies in front of this plane is visible. A reflection needs this,
  // so that nothing behind the mirror is seen in it. The plane is given as the camera sees it: a point (x, y, z) lies
  // in front of (a, b, c, d) if a·x + b·y + c·z + d > 0.
  Matrix4 WithNearPlane(const Vector4& plane) const;

  friend Vector4 operator*(const Matrix4& matrix, const Vector4& vector);
  friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
};

}  // namespace Engine
