#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Actors/Npcs.h"
#include "Zendrik.Scripts/Features/Board/Areas/GenerationRules.h"

namespace Zendrik::Game {

struct PathAreaViewDescription : ViewDescription {
  std::string AudioKey;
  Ref<LandingZoneGenerationRules> Rules;
  Ref<Game::NpcsContainer> NpcsContainer;
  std::vector<std::string> ChestCounters;  // the counters whose awards come in a chest; energy always does

  CustomizationChunkData* GetCustomizationChunkData(LandingZoneDayCycleType dayCycleType) const {
    return FindLook(Rules->CustomizationChunkDataContainers, dayCycleType);
  }

  using Self = PathAreaViewDescription;
  static constexpr Members<&Self::AudioKey, &Self::Rules, &Self::NpcsContainer, &Self::ChestCounters> DeclareFields;
};

}  // namespace Zendrik::Game
