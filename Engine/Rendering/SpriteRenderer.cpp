#include "Engine/Rendering/SpriteRenderer.h"

#include <algorithm>

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/RenderQueue.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {
namespace {

const Register<SpriteRenderer, Billboard> classes;

// Cuts off what is below heights.X or above heights.Y in the world, for example from a prize that rolls past a window.
// Materials store all vectors with four numbers, so the other two aren't used. If the sprite is tilted, the cut is
// tilted too, so that a rectangle is left.
//
// `quad` is the surface that shows the sprite: its Origin is the middle, and its X and Y are as long as its sides.
// `window` is the part of the picture that is seen on it: its left and upper edge, its width and its height.
bool TryClip(const Vector4& heights, Matrix& quad, Vector4& window) {
  const float middle = quad.Origin.Y;
  const float rise = quad.Y.Y;  // how much higher the quad's upper edge is than its lower one
  if (rise == 0) return heights.X <= middle && middle <= heights.Y;

  // `first` and `second` say where the two heights cut the quad: at -0.5 at its lower edge, and at 0.5 at its upper
  // one.
  const float first = (heights.X - middle) / rise, second = (heights.Y - middle) / rise;
  const float bottom = std::max(std::min(first, second), -0.5f), top = std::min(std::max(first, second), 0.5f);
  if (top <= bottom) return false;
  // Keeps only the part between the two cuts, of the quad and of the picture on it.
  quad.Origin += quad.Y * ((bottom + top) / 2);
  quad.Y = quad.Y * (top - bottom);
  window.Y += window.W * (0.5f - top);
  window.W *= top - bottom;
  return true;
}

// Cuts off everything except an upright stripe. `place` is the middle of the stripe: 0 is the left edge, and 1 the
// right one.
//
// `quad` is the surface that shows the sprite: its Origin is the middle, and its X and Y are as long as its sides.
// `window` is the part of the picture that is seen on it: its left and upper edge, its width and its height.
bool TryCutStripe(float place, Matrix& quad, Vector4& window) {
  constexpr float halfWidth = 0.18f;
  const float left = std::max(place - halfWidth, 0.0f), right = std::min(place + halfWidth, 1.0f);
  if (right <= left) return false;
  // Keeps only the stripe, of the quad and of the picture on it.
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

  // The sprite is as large as fits into Size without being stretched.
  const bool hasOwnSize = Size == Vector2{};
  const float unitsPerPixel =
      hasOwnSize ? 1 / Sprite->PixelsPerUnit : std::min(Size.X / Sprite->Size.X, Size.Y / Sprite->Size.Y);
  Matrix quad = FacesCamera ? queue.FacingCamera(toWorld) : toWorld;
  quad.X = quad.X * (Sprite->Size.X * unitsPerPixel);
  quad.Y = quad.Y * (Sprite->Size.Y * unitsPerPixel);
  Surface surface = Look({.IsLit = false, .IsTransparent = true, .IsTwoSided = true});
  surface.Show(*Sprite);

  // Two properties can hide a part of the sprite. One hides what is too high or too low in the world. It can also stand
  // in a material, for all sprites that have it. "_Gleam" hides everything except a stripe: a white sprite that lies
  // over another one then looks like a gleam on it. surface.Window is the part of the picture that is shown.
  static const ShaderProperty clipping = "_ClippingHeightMinMax", gleam = "_Gleam";
  const MaterialProperties* const properties = PropertyBlock.Has(clipping) ? &PropertyBlock : SharedMaterial.Get();
  const bool isClipped = properties && properties->Has(clipping);
  if (isClipped && !TryClip(properties->GetVector(clipping), quad, surface.Window)) return;
  const bool isGleam = PropertyBlock.Has(gleam);
  if (isGleam && !TryCutStripe(PropertyBlock.GetFloat(gleam), quad, surface.Window)) return;
  queue.Add(Mesh::Of(Shape::Quad), quad, surface);
}

void Billboard::LateUpdate() {
  if (const Camera* camera = Camera::Main()) Owner().SetRotation(camera->Owner().Rotation());
}

}  // namespace Engine
