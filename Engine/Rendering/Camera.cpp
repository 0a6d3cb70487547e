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
    const bool drawsToScreen = !camera->Target && !camera->IsDestroyed();
    if (drawsToScreen && (!first || camera->Order < first->Order)) first = camera;
  }
  return first;
}

std::vector<Camera*> Camera::All() {
  // Cameras with a Target come first: their rank begins with false, which is less than true. After that, the Order
  // counts. If it is the same too, the camera that became active first draws first.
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
  const Matrix cameraToWorld(Placement{Owner().Position(), Owner().Rotation()});  // the object's scale doesn't count
  return cameraToWorld.Inverse();
}

Matrix4 Camera::Projection() const {
  if (CustomProjection) return *CustomProjection;
  return IsOrthographic ? Matrix4::Orthographic(OrthographicSize, Aspect(), NearClip, FarClip)
                        : Matrix4::Perspective(SeenDegrees(), Aspect(), NearClip, FarClip);
}

// The camera sees FieldOfView degrees from the lower to the upper edge of the picture, but more on a narrow screen.
float Camera::SeenDegrees() const {
  constexpr float narrowest = 1080.0f / 1920;
  const float aspect = Aspect();
  const bool drawsToScreen = !Target;
  if (!drawsToScreen || aspect >= narrowest) return FieldOfView;

  // Half the picture's height belongs to half the angle. Divided by this factor, an angle in degrees becomes half the
  // angle in radians, of which the tangent can be taken. Multiplied by it, that becomes the whole angle in degrees
  // again.
  constexpr float degreesPerRadianOfHalfAngle = 360 / std::numbers::pi_v<float>;
  // `seenHeight` says how much the camera sees from top to bottom on a 9:16 screen. On a screen that is only half as
  // wide, it has to see twice as much, in order to see the same from left to right.
  const float seenHeight = std::tan(FieldOfView / degreesPerRadianOfHalfAngle);
  return std::atan(seenHeight * narrowest / aspect) * degreesPerRadianOfHalfAngle;
}

Vector2 Camera::HalfExtentAt(float distance) const {
  if (IsOrthographic) return {OrthographicSize * Aspect(), OrthographicSize};
  const float halfAngle = SeenDegrees() * std::numbers::pi_v<float> / 360;  // in radians
  const float height = distance * std::tan(halfAngle);
  return {height * Aspect(), height};
}

// (0, 0) is the lower left corner of the picture, and (1, 1) the upper right one.
Vector3 Camera::WorldToViewportPoint(const Vector3& point) const {
  const Vector3 seen = WorldToCamera().Point(point);
  const Vector2 half = HalfExtentAt(seen.Z);
  if (half.Y == 0) return {0.5f, 0.5f, seen.Z};  // the point is where the camera is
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
  const Vector3 far = ViewportToWorldPoint({point.X, point.Y, FarClip});
  return {near, Normalized(far - near)};
}

Ray Camera::ScreenPointToRay(Vector2 point) const {
  const Vector3 place = ScreenToViewportPoint({point.X, point.Y, 0});
  return ViewportPointToRay({place.X, place.Y});
}

}  // namespace Engine
