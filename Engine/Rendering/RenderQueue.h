#pragma once

#include <array>
#include <vector>

#include "Engine/Geometry/Projection.h"
#include "Engine/Rendering/Material.h"

// Collects what one camera sees in one frame, for the graphics device to draw.
namespace Engine {

class Camera;
class Sprite;
struct Mesh;

// The look of a thing, which follows from its renderer and its material.
struct Surface {
  Engine::Shading Shading{};
  Engine::Color Color{};
  const Texture* Picture = nullptr;
  // The part of the picture that is shown: X and Y of its upper left corner, its width and its height, all from 0 to 1.
  Vector4 Window{0, 0, 1, 1};
  int Order = 0;  // transparent things with a higher order are drawn later, whatever their distance

  // Takes over the shader, the colours and the picture of a material. If a property is also set in `overrides`, its
  // value there counts.
  void Apply(const Material* material, const MaterialProperties& overrides = {});
  void Show(const Sprite& sprite);
  // One can see through such a surface. It is drawn last, so that what lies behind it is already there.
  bool IsBlended() const { return Shading.IsTransparent || Shading.IsAdditive || Shading.IsOnTop || Color.A < 1; }
};

struct Drawn {
  const Engine::Mesh* Mesh;
  Matrix ToWorld;
  Engine::Surface Surface;
  float Distance;      // in front of the camera
  std::size_t Number;  // how many things were added before it
};

class RenderQueue {
 public:
  // Empties the queue. Call this first.
  void Begin(const Camera& camera);
  // Call this after everything was added.
  void End();

  // Adds a mesh, unless the camera can't see it. Transparent meshes are drawn from the farthest to the nearest. If a
  // thing consists of several meshes, pass the same `pivot` for all of them, such as the middle of the thing. They then
  // count as equally far away, and are drawn in the order in which they were added.
  void Add(const Mesh& mesh, const Matrix& toWorld, const Surface& surface, const Vector3* pivot = nullptr);
  // Returns how high a thing of this size looks at this place: 0.5 if it is half as high as the picture. Returns
  // infinity if the place is behind the camera.
  float ShareOfHeight(const Vector3& place, float size) const;
  // The result has the same place and size as `toWorld`, but another rotation.
  Matrix FacingCamera(const Matrix& toWorld) const;

  const Matrix& CameraToWorld() const { return _cameraToWorld; }
  const Matrix& WorldToCamera() const { return _worldToCamera; }
  const Matrix4& WorldToClip() const { return _worldToClip; }
  const std::vector<Drawn>& Opaque() const { return _opaque; }
  const std::vector<Drawn>& Blended() const { return _blended; }

 private:
  Matrix _cameraToWorld, _worldToCamera;
  Matrix4 _worldToClip;
  std::array<Vector4, 6> _planes;  // the six sides of the space that the camera sees; each faces inwards
  std::vector<Drawn> _opaque, _blended;
};

}  // namespace Engine
