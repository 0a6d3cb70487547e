#pragma once

#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Sprite.h"

// Shows a sprite on a material. A sprite is often only a part of a larger texture, so the material gets this texture,
// and an offset and a scale that cut the sprite out of it.
namespace Zendrik::Game::RendererExtensions {

// Both are parts of the texture's size: 0.5 is the half.
struct TilingAndOffset {
  Engine::Vector2 Offset, Tiling;
};

inline TilingAndOffset GetTilingAndOffset(const Engine::Sprite& sprite) {
  const Engine::TextureRegion region = sprite.Region();
  return {region.TopLeft, region.BottomRight - region.TopLeft};
}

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
