#pragma once

#include <array>
#include <vector>

#include "Engine/Geometry/Projection.h"
#include "Engine/Rendering/Material.h"

// What one camera sees in one frame, as a graphics device gets it.
namespace Engine {

class Camera;
class Sprite;
struct Mesh;

struct Surface {
  Engine::Shading Shading{};
  Engine::Color Color{};
  const Texture* Picture = nullptr;
  Vector4 Window{0, 0, 1, 1};  // into the picture: its upper left corner and its size, in shares of the whole
  int Order = 0;               // among transparent things, before their distance counts

  // With what shows of a material, and of values that stand over the material's.
  void Apply(const Material* material, const MaterialProperties& overrides = {});
  void Show(const Sprite& sprite);
  bool IsBlended() const { return Shading.IsTransparent || Shading.IsAdditive || Shading.IsOnTop || Color.A < 1; }
};

struct Drawn {
  const Engine::Mesh* Mesh;
  Matrix ToWorld;
  Engine::Surface Surface;
  float Distance;      // ahead of the camera
  std::size_t Number;  // in the order of adding
};

class RenderQueue {
 public:
  // Empties the queue for what the camera sees now.
  void Begin(const Camera& camera);
  // Puts the blended ones in the order of drawing, the farthest first.
  void End();

  // What is out of sight is left out. Parts of one thing keep their order if they name the same pivot to be sorted by.
  void Add(const Mesh& mesh, const Matrix& toWorld, const Surface& surface, const Vector3* pivot = nullptr);
  // How much of the picture's height something takes up at a place; infinity behind the camera.
  float ShareOfHeight(const Vector3& place, float size) const;
  // A matrix at the place and with the scale of another, turned like the camera.
  Matrix FacingCamera(const Matrix& toWorld) const;

  const Matrix& CameraToWorld() const { return _cameraToWorld; }
  const Matrix& WorldToCamera() const { return _worldToCamera; }
  const Matrix4& WorldToClip() const { return _worldToClip; }
  const std::vector<Drawn>& Opaque() const { return _opaque; }
  const std::vector<Drawn>& Blended() const { return _blended; }

 private:
  Matrix _cameraToWorld, _worldToCamera;
  Matrix4 _worldToClip;
  std::array<Vector4, 6> _planes;  // around what is seen, facing inwards
  std::vector<Drawn> _opaque, _blended;
};

}  // namespace Engine
