#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/World/Environment/LightingData.h"

namespace Zendrik::Game {

// One layer of the ground.
struct TextureChanel {
  Color TintColor;
  Ref<Engine::Texture> Texture;
  Vector2 Tiling;  // repetitions of the texture within one unit of length

  using Self = TextureChanel;
  static constexpr Members<&Self::TintColor, &Self::Texture, &Self::Tiling> DeclareFields;
};

// How an area looks at one time of the day.
struct CustomizationChunkData : DataAsset {
  // DefaultChannel is the land, RChannel the road, and GChannel the verges of the road. BChannel and AChannel are the
  // light and the dark patches on the land.
  TextureChanel DefaultChannel, RChannel, GChannel, BChannel, AChannel;
  Color GrassTint;
  bool IsRealtimeReflections = false;
  Game::LightingData LightingData;
  Game::LightingData LightingDataPVP;  // replaces values of LightingData while the player meets another survivor

  using Self = CustomizationChunkData;
  static constexpr Members<&Self::DefaultChannel, &Self::RChannel, &Self::GChannel, &Self::BChannel, &Self::AChannel,
                           &Self::GrassTint, &Self::IsRealtimeReflections, &Self::LightingData, &Self::LightingDataPVP>
      DeclareFields;
};

}  // namespace Zendrik::Game
