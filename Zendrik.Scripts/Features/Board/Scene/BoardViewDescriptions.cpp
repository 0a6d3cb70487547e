#include "Zendrik.Scripts/Features/Board/Scene/BoardViewDescriptions.h"

#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Environment/CookieContainer.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardWidgets.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CookieContainer, CustomizationChunkData, LandingZoneGenerationRules, DescriptionSpawnProps,
                       PathAreaViewDescription, BiomeViewDescription, WeatherViewDescription,
                       ZombieVariantViewDescription, TileChanceViewDescription, PathDifficultySettings,
                       PvpHealthBarViewDescription, PlayerHealthBarViewDescription, WidgetViewDescription,
                       NewLocationPopupViewDescription, EndDungeonWindowViewDescription>
    classes;

}  // namespace

void PathDifficultySettings::OnLoaded() {
  for (std::size_t i = 0; i < DifficultyInfo.size(); ++i) DifficultyInfo[i].Difficulty = static_cast<int>(i);
}

// Returns the difficulty of a location for a player whose power is higher than recommended by `lead`.
int PathDifficultySettings::DifficultyAt(std::int64_t lead) const {
  int difficulty = 0;
  for (const PathDifficultyInfo& info : DifficultyInfo) {
    const bool applies = static_cast<float>(lead) <= info.PowerDifference;
    if (applies) difficulty = info.Difficulty;
  }
  return difficulty;
}

}  // namespace Zendrik::Game
