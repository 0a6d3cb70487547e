#include "Engine/Rendering/RenderQueue.h"

#include <algorithm>
#include <limits>

#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Mesh.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {

void Surface::Apply(const Material* material, const MaterialProperties& overrides) {
  if (!material && overrides.IsEmpty()) return;
  if (material && material->Shader) Shading = *material->Shader;
  const auto holder = [&](int id) -> const MaterialProperties& {
    return !material || overrides.Has(id) ? overrides : *material;
  };
  static const int colors[] = {ShaderPropertyId("_Color"), ShaderPropertyId("_BaseColor"),
                               ShaderPropertyId("_TintColor")};
  for (const int id : colors) {
    const Engine::Color tint = holder(id).GetColor(id);
    Color = {Color.R * tint.R, Color.G * tint.G, Color.B * tint.B, Color.A * tint.A};
  }
  static const int pictures[] = {ShaderPropertyId("_BaseMap"), ShaderPropertyId("_MainTex"),
                                 ShaderPropertyId("_MainTexture"), ShaderPropertyId("_DiffuseMap")};
  for (const int id : pictures) {
    const MaterialProperties& values = holder(id);
    if (!values.GetTexture(id)) continue;
    Picture = values.GetTexture(id);
    const Vector2 offset = values.GetTextureOffset(id), scale = values.GetTextureScale(id);
    Window = {offset.X, offset.Y, scale.X, scale.Y};
  }
  static const int reflection = ShaderPropertyId("_ReflectionTex");
  if (Shading.IsMirror) Picture = MaterialProperties::Global().GetTexture(reflection);
}

void Surface::Show(const Sprite& sprite) {
  const auto [texture, topLeft, bottomRight] = sprite.Region();
  Picture = texture;
  Window = {topLeft.X, topLeft.Y, bottomRight.X - topLeft.X, bottomRight.Y - topLeft.Y};
}

void RenderQueue::Begin(const Camera& camera) {
  _opaque.clear();
  _blended.clear();
  _worldToCamera = camera.WorldToCamera();
  _cameraToWorld = _worldToCamera.Inverse();
  _worldToClip = camera.Projection() * Matrix4(_worldToCamera);
  const Vector4 last = _worldToClip.Row(3);
  for (int i = 0; i < 6; ++i) {
    const Vector4 row = _worldToClip.Row(i / 2);
    const float sign = i % 2 ? -1 : 1;
    _planes[i] = {last.X + sign * row.X, last.Y + sign * row.Y, last.Z + sign * row.Z, last.W + sign * row.W};
  }
}

void RenderQueue::Add(const Mesh& mesh, const Matrix& toWorld, const Surface& surface, const Vector3* pivot) {
  if (surface.Color.A <= 0 || mesh.Triangles.empty()) return;
  const Bounds& bounds = mesh.Bounds();
  const Vector3 center = toWorld.Point(bounds.Center), half = bounds.Size / 2;
  for (const Vector4& plane : _planes) {
    const Vector3 inwards{plane.X, plane.Y, plane.Z};
    const float reach = std::abs(Dot(inwards, toWorld.X)) * half.X + std::abs(Dot(inwards, toWorld.Y)) * half.Y +
                        std::abs(Dot(inwards, toWorld.Z)) * half.Z;
    // Asked this way round, what is no number is left out too.
    if (!(Dot(inwards, center) + plane.W + reach >= 0)) return;
  }
  std::vector<Drawn>& queue = surface.IsBlended() ? _blended : _opaque;
  queue.push_back({&mesh, toWorld, surface, _worldToCamera.Point(pivot ? *pivot : center).Z, queue.size()});
}

void RenderQueue::End() {
  std::ranges::sort(_blended, {}, [](const Drawn& drawn) {
    return std::tuple(drawn.Surface.Shading.IsOnTop, drawn.Surface.Order, -drawn.Distance, drawn.Number);
  });
}

float RenderQueue::ShareOfHeight(const Vector3& place, float size) const {
  const Vector4 up = _worldToClip.Row(1), ahead = _worldToClip.Row(3);
  const float depth = Dot(Vector3{ahead.X, ahead.Y, ahead.Z}, place) + ahead.W;
  return depth > 0 ? size * Length(Vector3{up.X, up.Y, up.Z}) / (2 * depth) : std::numeric_limits<float>::infinity();
}

Matrix RenderQueue::FacingCamera(const Matrix& toWorld) const {
  return {_cameraToWorld.X * Length(toWorld.X), _cameraToWorld.Y * Length(toWorld.Y),
          _cameraToWorld.Z * Length(toWorld.Z), toWorld.Origin};
}

}  // namespace Engine
