#pragma once

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Vectors.h"

namespace Engine {

class Texture : public DataAsset {};

// A picture of the interface or the scene.
struct Sprite : DataAsset {
  Vector2 Size;  // in pixels
  float PixelsPerUnit = 100;

  static constexpr Framework::Members<&Sprite::Size, &Sprite::PixelsPerUnit> DeclareFields;
};

}  // namespace Engine
