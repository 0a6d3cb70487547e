#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// A pattern of light and shadow for the whole board, such as the shadows of leaves. The present shaders don't draw it.
struct CookieContainer : DataAsset {
  Ref<Engine::Texture> TextureCookie;
  Vector2 UvTilling;
  Vector2 UvSpeed;
  float UvRotation = 0;

  Engine::Vector4 UV() const { return {UvTilling.X, UvTilling.Y, UvSpeed.X, UvSpeed.Y}; }

  using Self = CookieContainer;
  static constexpr Members<&Self::TextureCookie, &Self::UvTilling, &Self::UvSpeed, &Self::UvRotation> DeclareFields;
};

}  // namespace Zendrik::Game
