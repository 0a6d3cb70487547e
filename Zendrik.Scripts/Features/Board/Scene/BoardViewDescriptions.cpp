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

// Returns how difficult a location is, from 0 (easy). `lead` is the player's power minus the power that the location
// recommends. Each level of difficulty applies up to its PowerDifference, and the last level that applies counts. If
// the levels have the PowerDifferences 100, 0 and -100, a lead of -50 gives the difficulty 1.
int PathDifficultySettings::DifficultyAt(std::int64_t lead) const {
  int difficulty = 0;
  for (const PathDifficultyInfo& info : DifficultyInfo) {
    const bool applies = static_cast<float>(lead) <= info.PowerDifference;
    if (applies) difficulty = info.Difficulty;
  }
  return difficulty;
}

}  // namespace Zendrik::Game
