#pragma once

#include "Engine/Rendering/Sprite.h"

namespace Engine {

// A picture that a camera draws into, or that Graphics::Capture takes. Only the graphics device has its pixels:
// IGraphicsDevice::Read returns them.
//
//   { "RenderTexture": { "Size": [512, 512] } }
class RenderTexture : public Texture {
 public:
  RenderTexture() = default;
  explicit RenderTexture(IntVector2 size) { Size = size; }

  // Becomes true when the picture was drawn for the first time. Without a graphics device, nothing is drawn, but
  // IsReady still becomes true, because the game may wait for it.
  bool IsReady = false;

  static constexpr Framework::Members<&Texture::Size> DeclareFields;
};

}  // namespace Engine
