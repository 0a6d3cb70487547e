#include "Engine/Rendering/Camera.h"

#include <algorithm>
#include <numbers>

#include "Engine/Application/Screen.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/RenderTexture.h"

namespace Engine {
namespace {

const Register<Camera> classes;

std::vector<Camera*> ActiveCameras;

}  // namespace

void Camera::DeclareFields(Framework::Fields<Camera> fields) {
  Framework::Members<&Camera::FieldOfView, &Camera::Background, &Camera::NearClip, &Camera::FarClip,
                     &Camera::IsOrthographic, &Camera::OrthographicSize, &Camera::CullingMask, &Camera::Order,
                     &Camera::Target, &Camera::Renderer>()(fields);
}

void Camera::OnEnabled() {
  ActiveCameras.push_back(this);
}

void Camera::OnDisabled() {
  std::erase(ActiveCameras, this);
}

Camera* Camera::Main() {
  Camera* first = nullptr;
  for (Camera* camera : ActiveCameras) {
    if (!camera->Target && !camera->IsDestroyed() && (!first || camera->Order < first->Order)) first = camera;
  }
  return first;
}

std::vector<Camera*> Camera::All() {
  const auto rank = [](const Camera* camera) { return std::pair(!camera->Target, camera->Order); };
  std::vector<Camera*> all;
  for (Camera* camera : ActiveCameras) all.insert(std::ranges::upper_bound(all, rank(camera), {}, rank), camera);
  return all;
}

Vector2 Camera::PixelSize() const {
  if (!Target) return Screen::Extent();
  return {static_cast<float>(Target->Size.X), static_cast<float>(Target->Size.Y)};
}

float Camera::Aspect() const {
  const Vector2 size = PixelSize();
  return size.Y > 0 ? size.X / size.Y : 1;
}

Matrix Camera::WorldToCamera() const {
  if (CustomWorldToCamera) return *CustomWorldToCamera;
  return Matrix(Placement{Owner().Position(), Owner().Rotation()}).Inverse();
}

Matrix4 Camera::Projection() const {
  if (CustomProjection) return *CustomProjection;
  return IsOrthographic ? Matrix4::Orthographic(OrthographicSize, Aspect(), NearClip, FarClip)
                        : Matrix4::Perspective(SeenDegrees(), Aspect(), NearClip, FarClip);
}

float Camera::SeenDegrees() const {
  constexpr float narrowest = 1080.0f / 1920, degreesOfHalf = 360 / std::numbers::pi_v<float>;
  const float aspect = Aspect();
  if (Target || aspect >= narrowest) return FieldOfView;
  return std::atan(std::tan(FieldOfView / degreesOfHalf) * narrowest / aspect) * degreesOfHalf;
}

Vector2 Camera::HalfExtentAt(float distance) const {
  const float height =
      IsOrthographic ? OrthographicSize : distance * std::tan(SeenDegrees() * std::numbers::pi_v<float> / 360);
  return {height * Aspect(), height};
}

Vector3 Camera::WorldToViewportPoint(const Vector3& point) const {
  const Vector3 seen = WorldToCamera().Point(point);
  const Vector2 half = HalfExtentAt(seen.Z);
  if (half.Y == 0) return {0.5f, 0.5f, seen.Z};
  return {0.5f + seen.X / half.X / 2, 0.5f + seen.Y / half.Y / 2, seen.Z};
}

Vector3 Camera::ViewportToWorldPoint(const Vector3& point) const {
  const Vector2 half = HalfExtentAt(point.Z);
  return WorldToCamera().Inverse().Point({(2 * point.X - 1) * half.X, (2 * point.Y - 1) * half.Y, point.Z});
}

Vector3 Camera::ViewportToScreenPoint(const Vector3& point) const {
  const Vector2 size = PixelSize();
  return {point.X * size.X, point.Y * size.Y, point.Z};
}

Vector3 Camera::ScreenToViewportPoint(const Vector3& point) const {
  const Vector2 size = PixelSize();
  return {point.X / size.X, point.Y / size.Y, point.Z};
}

Ray Camera::ViewportPointToRay(Vector2 point) const {
  const Vector3 near = ViewportToWorldPoint({point.X, point.Y, NearClip});
  return {near, Normalized(ViewportToWorldPoint({point.X, point.Y, FarClip}) - near)};
}

Ray Camera::ScreenPointToRay(Vector2 point) const {
  const Vector3 place = ScreenToViewportPoint({point.X, point.Y, 0});
  return ViewportPointToRay({place.X, place.Y});
}

}  // namespace Engine
