#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Actors/Npcs.h"
#include "Zendrik.Scripts/Features/Board/Areas/GenerationRules.h"

namespace Zendrik::Game {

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
