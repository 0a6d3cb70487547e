#include "Engine/Rendering/SpriteRenderer.h"

#include <algorithm>

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/RenderQueue.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {
namespace {

const Register<SpriteRenderer, Billboard> classes;

// Cuts the quad and its picture alike, straight across where its middle line leaves the heights. False where nothing is
// left.
bool TryClip(const Vector4& heights, Matrix& quad, Vector4& window) {
  const float middle = quad.Origin.Y, rise = quad.Y.Y;
  if (rise == 0) return heights.X <= middle && middle <= heights.Y;
  const float first = (heights.X - middle) / rise, second = (heights.Y - middle) / rise;
  const float bottom = std::max(std::min(first, second), -0.5f), top = std::min(std::max(first, second), 0.5f);
  if (top <= bottom) return false;
  quad.Origin += quad.Y * ((bottom + top) / 2);
  quad.Y = quad.Y * (top - bottom);
  window.Y += window.W * (0.5f - top);
  window.W *= top - bottom;
  return true;
}

// Leaves an upright stripe of both, around that share of their width.
bool TryCutStripe(float share, Matrix& quad, Vector4& window) {
  constexpr float halfWidth = 0.18f;
  const float left = std::max(share - halfWidth, 0.0f), right = std::min(share + halfWidth, 1.0f);
  if (right <= left) return false;
  quad.Origin += quad.X * ((left + right - 1) / 2);
  quad.X = quad.X * (right - left);
  window.X += window.Z * left;
  window.Z *= right - left;
  return true;
}

}  // namespace

void SpriteRenderer::DeclareFields(Framework::Fields<SpriteRenderer> fields) {
  using Self = SpriteRenderer;
  Framework::Members<&Self::Sprite, &Self::Size, &Self::FacesCamera>()(fields);
  Renderer::DeclareFields(fields);
}

void SpriteRenderer::Draw(RenderQueue& queue, const Matrix& toWorld) const {
  if (!Sprite || Sprite->Size.X <= 0 || Sprite->Size.Y <= 0) return;
  const float scale =
      Size == Vector2{} ? 1 / Sprite->PixelsPerUnit : std::min(Size.X / Sprite->Size.X, Size.Y / Sprite->Size.Y);
  Matrix quad = FacesCamera ? queue.FacingCamera(toWorld) : toWorld;
  quad.X = quad.X * (Sprite->Size.X * scale);
  quad.Y = quad.Y * (Sprite->Size.Y * scale);
  Surface surface = Look({.IsLit = false, .IsTransparent = true, .IsTwoSided = true});
  surface.Show(*Sprite);
  static const ShaderProperty clipping = "_ClippingHeightMinMax";
  const MaterialProperties* const values = PropertyBlock.Has(clipping) ? &PropertyBlock : SharedMaterial.Get();
  if (values && values->Has(clipping) && !TryClip(values->GetVector(clipping), quad, surface.Window)) return;
  static const ShaderProperty gleam = "_Gleam";
  if (PropertyBlock.Has(gleam) && !TryCutStripe(PropertyBlock.GetFloat(gleam), quad, surface.Window)) return;
  queue.Add(Mesh::Of(Shape::Quad), quad, surface);
}

void Billboard::LateUpdate() {
  if (const Camera* camera = Camera::Main()) Owner().SetRotation(camera->Owner().Rotation());
}

}  // namespace Engine
