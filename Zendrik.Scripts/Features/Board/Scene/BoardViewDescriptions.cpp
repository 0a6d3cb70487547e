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

// Called when the list of levels has been loaded from its JSON file. The difficulty of a level is its index in this
// list.
void PathDifficultySettings::OnLoaded() {
  for (std::size_t i = 0; i < DifficultyInfo.size(); ++i) DifficultyInfo[i].Difficulty = static_cast<int>(i);
}

// Returns how difficult a location is for a player whose power is `lead` higher than the location recommends, or lower
// if `lead` is negative. The list goes from easy to difficult, so the last level that applies counts. With the
// PowerDifferences 100, 0 and -100, a lead of -50 gives the second level.
int PathDifficultySettings::DifficultyAt(std::int64_t lead) const {
  int difficulty = 0;
  for (const PathDifficultyInfo& info : DifficultyInfo) {
    const bool applies = static_cast<float>(lead) <= info.PowerDifference;
    if (applies) difficulty = info.Difficulty;
  }
  return difficulty;
}

}  // namespace Zendrik::Game
