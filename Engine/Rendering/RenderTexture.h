#pragma once

#include "Engine/Rendering/Sprite.h"

namespace Engine {

// A picture that is drawn by a camera, or captured (Graphics.h). Its pixels are on the graphics device alone.
//
//   { "RenderTexture": { "Size": [512, 512] } }
class RenderTexture : public Texture {
 public:
  RenderTexture() = default;
  explicit RenderTexture(IntVector2 size) { Size = size; }

  // From the first frame on in which it was drawn, with a graphics device or without.
  bool IsReady = false;

  static constexpr Framework::Members<&Texture::Size> DeclareFields;
};

}  // namespace Engine
