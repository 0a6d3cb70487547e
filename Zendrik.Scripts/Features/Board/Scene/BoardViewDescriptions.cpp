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

// The difficulty of a level is its index in this list.
void PathDifficultySettings::OnLoaded() {
  for (std::size_t i = 0; i < DifficultyInfo.size(); ++i) DifficultyInfo[i].Difficulty = static_cast<int>(i);
}

// `lead` is the player's power minus the power that the location recommends.
int PathDifficultySettings::DifficultyAt(std::int64_t lead) const {
  // The levels are sorted from easy to hard, and the last one that applies counts. For example, the difficulty 0
  // applies up to a lead of 100, 1 up to a lead of 0, and 2 up to a lead of -100. Then a lead of -50 gives the
  // difficulty 1.
  int difficulty = 0;
  for (const PathDifficultyInfo& level : DifficultyInfo) {
    const bool applies = static_cast<float>(lead) <= level.PowerDifference;
    if (applies) difficulty = level.Difficulty;
  }
  return difficulty;
}

}  // namespace Zendrik::Game
