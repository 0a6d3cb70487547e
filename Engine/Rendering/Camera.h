#pragma once

#include <optional>
#include <vector>

#include "Engine/Geometry/Projection.h"
#include "Engine/Geometry/Ray.h"
#include "Engine/Objects/Component.h"
#include "Engine/Objects/Layers.h"

// A camera looks at the scene in the direction of its object's Z axis.
//
//   "Camera": { "FieldOfView": 40, "Background": "#9AD8F5" }
//
// Points that the camera sees have two kinds of coordinates. In the viewport, (0, 0) is the lower left corner of the
// picture, and (1, 1) the upper right one. On the screen, they are counted in pixels, also from the lower left corner.
// In both, Z is the distance in front of the camera, which is negative behind it.
namespace Engine {

class RenderTexture;

class Camera : public Component {
 public:
  // How many degrees the camera sees from the lower to the upper edge of the picture. On a screen narrower than 9:16,
  // the angle gets larger, so that the camera still sees as much from left to right.
  float FieldOfView = 60;
  Color Background{0.6f, 0.85f, 0.96f, 1};
  float NearClip = 0.3f, FarClip = 1000;
  bool IsOrthographic = false;
  float OrthographicSize = 5;  // half of the height that is seen, if IsOrthographic
  LayerMask CullingMask;
  int Order = 0;              // the camera with the lowest order draws first
  Ref<RenderTexture> Target;  // the camera draws into this picture; onto the screen if it is empty
  int Renderer = 0;           // the number of the renderer that draws the picture, of those in the render pipeline

  // If these are set, they are used instead of the object's place and the fields above, such as FieldOfView. The camera
  // for the picture in a mirror needs this.
  std::optional<Matrix> CustomWorldToCamera;
  std::optional<Matrix4> CustomProjection;

  // Returns the camera with the lowest order that draws onto the screen, or null if there is none.
  static Camera* Main();
  // Returns all active cameras in the order in which they draw. Cameras that draw into a picture come first, because
  // the others may show this picture.
  static std::vector<Camera*> All();

  // The size of the picture in pixels, and its width divided by its height.
  Vector2 PixelSize() const;
  float Aspect() const;
  // WorldToCamera converts a point of the world into the camera's own space, in which Z is the distance in front of the
  // camera. Projection converts such a point into a place in the picture.
  Matrix WorldToCamera() const;
  Matrix4 Projection() const;

  Vector3 WorldToViewportPoint(const Vector3& point) const;
  Vector3 ViewportToWorldPoint(const Vector3& point) const;
  Vector3 WorldToScreenPoint(const Vector3& point) const { return ViewportToScreenPoint(WorldToViewportPoint(point)); }
  Vector3 ScreenToWorldPoint(const Vector3& point) const { return ViewportToWorldPoint(ScreenToViewportPoint(point)); }
  Vector3 ViewportToScreenPoint(const Vector3& point) const;
  Vector3 ScreenToViewportPoint(const Vector3& point) const;
  // Return the line of all points that the camera sees at this point of the picture. It begins at the distance
  // NearClip.
  Ray ViewportPointToRay(Vector2 point) const;
  Ray ScreenPointToRay(Vector2 point) const;

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Camera> fields);

 private:
  float SeenDegrees() const;
  Vector2 HalfExtentAt(float distance) const;
};

}  // namespace Engine
