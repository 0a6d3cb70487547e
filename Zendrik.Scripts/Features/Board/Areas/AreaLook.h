#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/World/Environment/LightingData.h"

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
  Color GrassTint;
  bool IsRealtimeReflections = false;
  Game::LightingData LightingData;
  Game::LightingData LightingDataPVP;  // on top of the other

  using Self = CustomizationChunkData;
  static constexpr Members<&Self::DefaultChannel, &Self::RChannel, &Self::GChannel, &Self::BChannel, &Self::AChannel,
                           &Self::GrassTint, &Self::IsRealtimeReflections, &Self::LightingData, &Self::LightingDataPVP>
      DeclareFields;
};

}  // namespace Zendrik::Game
