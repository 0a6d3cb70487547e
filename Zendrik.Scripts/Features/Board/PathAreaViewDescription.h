#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Board/DayCycle.h"
#include "Zendrik.Scripts/Features/Board/Npcs.h"

namespace Zendrik::Game {

struct CustomizationChunkData : DataAsset {};

// What the board of an area is made from.
struct LandingZoneGenerationRules : DataAsset {
  std::vector<LookOfDayCycle<CustomizationChunkData>> CustomizationChunkDataContainers;

  static constexpr Members<&LandingZoneGenerationRules::CustomizationChunkDataContainers> DeclareFields;
};

// One stretch of the board.
struct PathAreaViewDescription : ViewDescription {
  std::string AudioKey;
  Ref<LandingZoneGenerationRules> Rules;
  Ref<Game::NpcsContainer> NpcsContainer;
  std::vector<std::string> ChestCounters;  // shown as the chests of the area

  // Null where the area has no look of its own for that time.
  CustomizationChunkData* GetCustomizationChunkData(LandingZoneDayCycleType dayCycleType) const {
    return FindLook(Rules->CustomizationChunkDataContainers, dayCycleType);
  }

  using Self = PathAreaViewDescription;
  static constexpr Members<&Self::AudioKey, &Self::Rules, &Self::NpcsContainer, &Self::ChestCounters> DeclareFields;
};

}  // namespace Zendrik::Game
