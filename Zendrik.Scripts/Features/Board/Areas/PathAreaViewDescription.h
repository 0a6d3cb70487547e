#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Actors/Npcs.h"
#include "Zendrik.Scripts/Features/Board/Areas/GenerationRules.h"

namespace Zendrik::Game {

// How an area of the board looks and sounds.
struct PathAreaViewDescription : ViewDescription {
  std::string AudioKey;
  Ref<LandingZoneGenerationRules> Rules;
  Ref<Game::NpcsContainer> NpcsContainer;
  std::vector<std::string> ChestCounters;  // the counters whose awards come in a chest; energy always does

  // Returns null if the look at this time of day isn't defined.
  CustomizationChunkData* GetCustomizationChunkData(LandingZoneDayCycleType dayCycleType) const {
    return FindLook(Rules->CustomizationChunkDataContainers, dayCycleType);
  }

  using Self = PathAreaViewDescription;
  static constexpr Members<&Self::AudioKey, &Self::Rules, &Self::NpcsContainer, &Self::ChestCounters> DeclareFields;
};

}  // namespace Zendrik::Game
