#include "Engine/Geometry/Projection.h"

#include <numbers>

namespace Engine {

Matrix4::Matrix4(const Matrix& affine) {
  const auto column = [](const Vector3& axis, float w) { return Vector4{axis.X, axis.Y, axis.Z, w}; };
  Columns = {column(affine.X, 0), column(affine.Y, 0), column(affine.Z, 0), column(affine.Origin, 1)};
}

Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float near, float far) {
  const float zoom = 1 / std::tan(verticalDegrees * std::numbers::pi_v<float> / 360);
  Matrix4 matrix;
  matrix.Columns = {{{zoom / aspect, 0, 0, 0},
                     {0, zoom, 0, 0},
                     {0, 0, (far + near) / (far - near), 1},
                     {0, 0, -2 * far * near / (far - near), 0}}};
  return matrix;
}

Matrix4 Matrix4::Orthographic(float halfHeight, float aspect, float near, float far) {
  return Matrix4(Matrix({1 / (halfHeight * aspect), 0, 0}, {0, 1 / halfHeight, 0}, {0, 0, 2 / (far - near)},
                        {0, 0, -(far + near) / (far - near)}));
}

Vector4 Matrix4::Row(int index) const {
  const auto part = std::array{&Vector4::X, &Vector4::Y, &Vector4::Z, &Vector4::W}.at(index);
  return {Columns[0].*part, Columns[1].*part, Columns[2].*part, Columns[3].*part};
}

Matrix4 Matrix4::WithNearPlane(const Vector4& plane) const {
  // The far corner opposite the plane stays on the far plane.
  const Vector4 last = Row(3);
  const Vector4 corner{std::copysign(1.f, plane.X) / Columns[0].X, std::copysign(1.f, plane.Y) / Columns[1].Y, 1,
                       (1 - Columns[2].Z) / Columns[3].Z};
  const float scale = 2 / (plane.X * corner.X + plane.Y * corner.Y + plane.Z * corner.Z + plane.W * corner.W);
  Matrix4 oblique = *this;
  oblique.Columns[0].Z = plane.X * scale - last.X;
  oblique.Columns[1].Z = plane.Y * scale - last.Y;
  oblique.Columns[2].Z = plane.Z * scale - last.Z;
  oblique.Columns[3].Z = plane.W * scale - last.W;
  return oblique;
}

Vector4 operator*(const Matrix4& matrix, const Vector4& vector) {
  const auto& [x, y, z, w] = matrix.Columns;
  const auto sum = [&](float Vector4::* part) {
    return x.*part * vector.X + y.*part * vector.Y + z.*part * vector.Z + w.*part * vector.W;
  };
  return {sum(&Vector4::X), sum(&Vector4::Y), sum(&Vector4::Z), sum(&Vector4::W)};
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
  Matrix4 product;
  for (std::size_t i = 0; i < 4; ++i) product.Columns[i] = a * b.Columns[i];
  return product;
}

}  // namespace Engine
