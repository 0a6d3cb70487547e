#include "Engine/Rendering/SpriteRenderer.h"

#include <algorithm>

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/RenderQueue.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {
namespace {

const Register<SpriteRenderer, Billboard> classes;

}  // namespace

void SpriteRenderer::DeclareFields(Framework::Fields<SpriteRenderer> fields) {
  using Self = SpriteRenderer;
  Framework::Members<&Self::Sprite, &Self::Size, &Self::FacesCamera, &Self::FlipX>()(fields);
  Renderer::DeclareFields(fields);
}

void SpriteRenderer::Draw(RenderQueue& queue, const Matrix& toWorld) const {
  if (!Sprite || Sprite->Size.X <= 0 || Sprite->Size.Y <= 0) return;
  const float scale =
      Size == Vector2{} ? 1 / Sprite->PixelsPerUnit : std::min(Size.X / Sprite->Size.X, Size.Y / Sprite->Size.Y);
  Matrix quad = FacesCamera ? queue.FacingCamera(toWorld) : toWorld;
  quad.X = quad.X * (Sprite->Size.X * (FlipX ? -scale : scale));
  quad.Y = quad.Y * (Sprite->Size.Y * scale);
  Surface surface = Look({.IsLit = false, .IsTransparent = true, .IsTwoSided = true});
  surface.Show(*Sprite);
  queue.Add(Mesh::Of(Shape::Quad), quad, surface);
}

void Billboard::LateUpdate() {
  if (const Camera* camera = Camera::Main()) Owner().SetRotation(camera->Owner().Rotation());
}

}  // namespace Engine
