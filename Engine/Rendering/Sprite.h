#pragma once

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Vectors.h"

namespace Engine {

class Texture : public DataAsset {
 public:
  IntVector2 Size;
};

// A picture of the interface or the scene.
class Sprite : public DataAsset {
 public:
  Vector2 Size;  // in pixels
  float PixelsPerUnit = 100;

  static constexpr Framework::Members<&Sprite::Size, &Sprite::PixelsPerUnit> DeclareFields;
};

}  // namespace Engine
