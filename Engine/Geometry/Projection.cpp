#include "Engine/Geometry/Projection.h"

#include <numbers>

namespace Engine {

Matrix4::Matrix4(const Matrix& affine) {
  const auto column = [](const Vector3& axis, float w) { return Vector4{axis.X, axis.Y, axis.Z, w}; };
  Columns = {column(affine.X, 0), column(affine.Y, 0), column(affine.Z, 0), column(affine.Origin, 1)};
}

Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float near, float far) {
  const float halfAngle = verticalDegrees * std::numbers::pi_v<float> / 360;  // in radians
  const float zoom = 1 / std::tan(halfAngle);

  // The result gets the distance from the camera as its W. It will be divided by this W, so distant things look
  // smaller. After the division, Z is -1 at the distance `near` and 1 at the distance `far`.
  Matrix4 matrix;
  matrix.Columns = {{{zoom / aspect, 0, 0, 0},
                     {0, zoom, 0, 0},
                     {0, 0, (far + near) / (far - near), 1},
                     {0, 0, -2 * far * near / (far - near), 0}}};
  return matrix;
}

// Converts the box that the camera sees to coordinates from -1 to 1: X from left to right, Y from bottom to top, and Z
// from the distance `near` to the distance `far`.
Matrix4 Matrix4::Orthographic(float halfHeight, float aspect, float near, float far) {
  return Matrix4(Matrix({1 / (halfHeight * aspect), 0, 0}, {0, 1 / halfHeight, 0}, {0, 0, 2 / (far - near)},
                        {0, 0, -(far + near) / (far - near)}));
}

Vector4 Matrix4::Row(int index) const {
  float Vector4::* const part = std::array{&Vector4::X, &Vector4::Y, &Vector4::Z, &Vector4::W}.at(index);
  return {Columns[0].*part, Columns[1].*part, Columns[2].*part, Columns[3].*part};
}

// Returns the same projection, but one that hides everything behind a plane in the space of the camera. Reflections use
// this, so that nothing behind the mirror is seen in it.
Matrix4 Matrix4::WithNearPlane(const Vector4& plane) const {
  // The third row of a projection calculates Z, and the last row W. A point is hidden if Z + W is below 0, because it
  // is too near, or if Z is greater than W, because it is too far away. With the new third row, Z + W is the point's
  // distance from the plane, times `scale`. So what is behind the plane is hidden, instead of what is too near.
  //
  // The right `scale` keeps distant things visible. For this, the visible point that is farthest from the plane must
  // stay where it is. In the picture, this point is in a corner, where X and Y are 1 or -1, and as far away as
  // possible, where Z and W are 1. `corner` is the same point before the projection. So Z + W must be 2 there.
  const Vector4 corner{std::copysign(1.f, plane.X) / Columns[0].X, std::copysign(1.f, plane.Y) / Columns[1].Y, 1,
                       (1 - Columns[2].Z) / Columns[3].Z};
  const float scale = 2 / (plane.X * corner.X + plane.Y * corner.Y + plane.Z * corner.Z + plane.W * corner.W);

  const Vector4 lastRow = Row(3);
  Matrix4 changed = *this;
  changed.Columns[0].Z = plane.X * scale - lastRow.X;
  changed.Columns[1].Z = plane.Y * scale - lastRow.Y;
  changed.Columns[2].Z = plane.Z * scale - lastRow.Z;
  changed.Columns[3].Z = plane.W * scale - lastRow.W;
  return changed;
}

Vector4 operator*(const Matrix4& matrix, const Vector4& vector) {
  const auto& [x, y, z, w] = matrix.Columns;
  const auto rowTimesVector = [&](float Vector4::* row) {
    return x.*row * vector.X + y.*row * vector.Y + z.*row * vector.Z + w.*row * vector.W;
  };
  return {rowTimesVector(&Vector4::X), rowTimesVector(&Vector4::Y), rowTimesVector(&Vector4::Z),
          rowTimesVector(&Vector4::W)};
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
  Matrix4 product;
  for (std::size_t i = 0; i < 4; ++i) product.Columns[i] = a * b.Columns[i];
  return product;
}

}  // namespace Engine
