#pragma once

#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Sprite.h"

// A sprite as the picture of a material: its texture, with the scale and offset that cut it out.
namespace Zendrik::Game::RendererExtensions {

struct TilingAndOffset {
  Engine::Vector2 Offset, Tiling;
};

inline TilingAndOffset GetTilingAndOffset(const Engine::Sprite& sprite) {
  const Engine::TextureRegion region = sprite.Region();
  return {region.TopLeft, region.BottomRight - region.TopLeft};
}

// These two do nothing without a sprite.
inline void SetSpriteAsTexture(Engine::Material& material, Engine::ShaderProperty property,
                               const Engine::Sprite* sprite) {
  if (!sprite) return;
  const auto [offset, tiling] = GetTilingAndOffset(*sprite);
  material.SetTexture(property, sprite->Region().Texture);
  material.SetTextureScale(property, tiling);
  material.SetTextureOffset(property, offset);
}
inline void SetSpriteAsTexture(Engine::Renderer& renderer, Engine::ShaderProperty property,
                               const Engine::Sprite* sprite) {
  if (sprite) SetSpriteAsTexture(renderer.OwnMaterial(), property, sprite);
}

inline void ResetProperty(Engine::Material& material, Engine::ShaderProperty property) {
  material.SetTexture(property, nullptr);
  material.SetTextureScale(property, {});
  material.SetTextureOffset(property, {});
}

}  // namespace Zendrik::Game::RendererExtensions
