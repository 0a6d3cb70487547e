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
  const auto propertiesWith = [&](int id) -> const MaterialProperties& {
    return !material || overrides.Has(id) ? overrides : *material;
  };

  // These three colours are multiplied with each other. One that isn't set is white, which changes nothing.
  static const int colors[] = {ShaderPropertyId("_Color"), ShaderPropertyId("_BaseColor"),
                               ShaderPropertyId("_TintColor")};
  for (const int id : colors) {
    const Engine::Color tint = propertiesWith(id).GetColor(id);
    Color = {Color.R * tint.R, Color.G * tint.G, Color.B * tint.B, Color.A * tint.A};
  }

  // A surface shows only one picture. If several of these properties are set, the last one is used.
  static const int pictures[] = {ShaderPropertyId("_BaseMap"), ShaderPropertyId("_MainTex"),
                                 ShaderPropertyId("_MainTexture"), ShaderPropertyId("_DiffuseMap")};
  for (const int id : pictures) {
    const MaterialProperties& properties = propertiesWith(id);
    if (!properties.GetTexture(id)) continue;
    Picture = properties.GetTexture(id);
    const Vector2 offset = properties.GetTextureOffset(id), scale = properties.GetTextureScale(id);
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

  // The camera sees a space between six planes: left and right, below and above, near and far. _worldToClip converts a
  // point into X, Y, Z and W, and the camera sees the point if X, Y and Z are all between -W and W. The numbers of each
  // plane come from one of these six conditions.
  const Vector4 w = _worldToClip.Row(3);
  for (int i = 0; i < 6; ++i) {
    const Vector4 row = _worldToClip.Row(i / 2);  // that of X, Y or Z
    const float sign = i % 2 ? -1 : 1;
    _planes[i] = {w.X + sign * row.X, w.Y + sign * row.Y, w.Z + sign * row.Z, w.W + sign * row.W};
  }
}

// `pivot` is the point whose distance decides when a transparent mesh is drawn. By default, this is its middle.
void RenderQueue::Add(const Mesh& mesh, const Matrix& toWorld, const Surface& surface, const Vector3* pivot) {
  if (surface.Color.A <= 0 || mesh.Triangles.empty()) return;

  // The camera sees what lies between six planes. A mesh is left out if the box around it is completely outside one of
  // them. `distance` is how far the middle of the box is inside the plane, and `reach` how far the box extends from
  // there towards the plane.
  const Bounds& bounds = mesh.Bounds();
  const Vector3 center = toWorld.Point(bounds.Center), half = bounds.Size / 2;
  for (const Vector4& plane : _planes) {
    const Vector3 inwards{plane.X, plane.Y, plane.Z};
    const float distance = Dot(inwards, center) + plane.W;
    const float reach = std::abs(Dot(inwards, toWorld.X)) * half.X + std::abs(Dot(inwards, toWorld.Y)) * half.Y +
                        std::abs(Dot(inwards, toWorld.Z)) * half.Z;
    const bool isInSight = distance + reach >= 0;  // also false if the place of the mesh is not a number
    if (!isInSight) return;
  }

  std::vector<Drawn>& queue = surface.IsBlended() ? _blended : _opaque;
  queue.push_back({.Mesh = &mesh,
                   .ToWorld = toWorld,
                   .Surface = surface,
                   .Distance = _worldToCamera.Point(pivot ? *pivot : center).Z,
                   .Number = queue.size()});
}

// Transparent things are sorted, because what is drawn later covers what was drawn before.
void RenderQueue::End() {
  std::ranges::sort(_blended, {}, [](const Drawn& drawn) {
    return std::tuple(drawn.Surface.Shading.IsOnTop, drawn.Surface.Order, -drawn.Distance, drawn.Number);
  });
}

// Returns how high a thing looks: 0.5 is half as high as the picture. Particles that look too high are hidden, and so
// are those behind the camera, for which this returns infinity.
float RenderQueue::ShareOfHeight(const Vector3& place, float size) const {
  const Vector4 up = _worldToClip.Row(1), ahead = _worldToClip.Row(3);
  const float depth = Dot(Vector3{ahead.X, ahead.Y, ahead.Z}, place) + ahead.W;
  const bool isBehindCamera = !(depth > 0);
  if (isBehindCamera) return std::numeric_limits<float>::infinity();

  // A thing that is twice as far away looks half as high, so its height is divided by `depth`. The matrix gives the
  // whole picture a height of 2, from -1 to 1, so the result is also divided by 2.
  const float clipPerUnit = Length(Vector3{up.X, up.Y, up.Z});
  return size * clipPerUnit / (2 * depth);
}

Matrix RenderQueue::FacingCamera(const Matrix& toWorld) const {
  return {_cameraToWorld.X * Length(toWorld.X), _cameraToWorld.Y * Length(toWorld.Y),
          _cameraToWorld.Z * Length(toWorld.Z), toWorld.Origin};
}

}  // namespace Engine
