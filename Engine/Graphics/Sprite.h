#pragma once

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Vectors.h"

namespace Engine {

class Texture : public DataAsset {};

// A picture of the interface or the scene.
class Sprite : public DataAsset {
 public:
  Vector2 Size;  // in pixels

  static constexpr Framework::Members<&Sprite::Size> DeclareFields;
};

}  // namespace Engine
