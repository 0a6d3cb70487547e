#pragma once

#include <optional>
#include <vector>

#include "Engine/Geometry/Projection.h"
#include "Engine/Geometry/Ray.h"
#include "Engine/Objects/Component.h"
#include "Engine/Objects/Layers.h"

// Looks at the scene along its object's Z.
//
//   "Camera": { "FieldOfView": 40, "Background": "#9AD8F5" }
//
// The viewport runs from (0, 0) at the lower left to (1, 1), the screen in pixels likewise; the Z of a point on either
// is its distance ahead of the camera, negative behind it.
namespace Engine {

class RenderTexture;

class Camera : public Component {
 public:
  // Degrees from the lower edge to the upper. A screen narrower than the interface's reference shows as much across as
  // that one, and so more above and below: what the interface surrounds stays where it is.
  float FieldOfView = 60;
  Color Background{0.6f, 0.85f, 0.96f, 1};
  float NearClip = 0.3f, FarClip = 1000;
  bool IsOrthographic = false;
  float OrthographicSize = 5;  // half of the height that is seen
  LayerMask CullingMask;
  int Order = 0;              // cameras draw from the lowest up
  Ref<RenderTexture> Target;  // in place of the screen
  int Renderer = 0;           // which of the pipeline's draws what it sees

  // In place of those that follow from the object and the fields, for mirrors.
  std::optional<Matrix> CustomWorldToCamera;
  std::optional<Matrix4> CustomProjection;

  // The first that draws to the screen; null without one.
  static Camera* Main();
  // The active ones in the order of drawing: those with a target, then by Order.
  static std::vector<Camera*> All();

  Vector2 PixelSize() const;
  float Aspect() const;
  Matrix WorldToCamera() const;
  Matrix4 Projection() const;

  Vector3 WorldToViewportPoint(const Vector3& point) const;
  Vector3 ViewportToWorldPoint(const Vector3& point) const;
  Vector3 WorldToScreenPoint(const Vector3& point) const { return ViewportToScreenPoint(WorldToViewportPoint(point)); }
  Vector3 ScreenToWorldPoint(const Vector3& point) const { return ViewportToWorldPoint(ScreenToViewportPoint(point)); }
  Vector3 ViewportToScreenPoint(const Vector3& point) const;
  Vector3 ScreenToViewportPoint(const Vector3& point) const;
  // They start on the near plane.
  Ray ViewportPointToRay(Vector2 point) const;
  Ray ScreenPointToRay(Vector2 point) const;

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Camera> fields);

 private:
  float SeenDegrees() const;
  // Half of the width and height that are seen at a distance.
  Vector2 HalfExtentAt(float distance) const;
};

}  // namespace Engine
