#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// One layer of the ground.
struct TextureChanel {
  Color TintColor;
  Ref<Engine::Texture> Texture;
  Vector2 Tiling;

  using Self = TextureChanel;
  static constexpr Members<&Self::TintColor, &Self::Texture, &Self::Tiling> DeclareFields;
};

// How an area looks at one time of the day.
struct CustomizationChunkData : DataAsset {
  // The land, the road, its verges, and the light and the dark patches of the land.
  TextureChanel DefaultChannel, RChannel, GChannel, BChannel, AChannel;

  using Self = CustomizationChunkData;
  static constexpr Members<&Self::DefaultChannel, &Self::RChannel, &Self::GChannel, &Self::BChannel, &Self::AChannel>
      DeclareFields;
};

}  // namespace Zendrik::Game
