/*
 * Holds the logic behind the descriptions of bases: the keys of the phrases that people say, the
 * light that visitors see, and the fog in the player's own base. FogAt turns the camera's height
 * into a share from 0 to 1 with ShareBetween, then mixes the near and the far fog by it.
 */
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"

#include <fmt/format.h>

#include "Engine/Geometry/Random.h"
#include "Orvane.DataBinding/Tweens/ValueTweens.h"
#include "Zendrik.Scripts/Features/Board/Areas/AreaLook.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<BuilderNpcsTextsContainer, BuilderLandingCustomizationData, BuilderCustomizationRules,
                       BuilderViewDescription>
    classes;

// With the limits 12 and 22, a value of 17 gives 0.5, 10 gives 0 and 30 gives 1. Both ends are
// handled before the division, so equal limits never divide by zero.
float ShareBetween(float lowest, float highest, float value) {
  const float aboveLowest = value - lowest;
  const float range = highest - lowest;
  if (aboveLowest <= 0) return 0;
  if (aboveLowest >= range) return 1;
  return aboveLowest / range;
}

}  // namespace

std::string BuilderNpcsTextsContainer::GetRandomTerm() const {
  if (NpcLocalizeTerms.empty()) return {};
  return NpcLocalizeTerms[Engine::Random::Range(0, static_cast<int>(NpcLocalizeTerms.size()))];
}

void BuilderNpcsTextsContainer::PopulateTerms(int builderIndex, int phrasesCount) {
  // Terms that are already in the list are replaced, not extended, so a repeated call adds no
  // duplicates.
  NpcLocalizeTerms.clear();
  for (int phrase = 1; phrase <= phrasesCount; ++phrase) {
    NpcLocalizeTerms.push_back(fmt::format("Dialogs/shelter_{0}_npc_phrase_{1}", builderIndex, phrase));
  }
}

void BuilderLandingCustomizationData::DeclareFields(Framework::Fields<BuilderLandingCustomizationData> fields) {
  Members<&BuilderLandingCustomizationData::SourceData, &BuilderLandingCustomizationData::LightingData>()(fields);
}

// What LightingData leaves out is taken from an area of the board (`SourceData`), if there is one.
LightingData BuilderLandingCustomizationData::GetLightningData() const {
  return SourceData ? LightingData.MergeWith(SourceData->LightingData) : LightingData;
}

FogData BuilderDefaultCustomizationData::FogAt(float cameraHeight) const {
  const float height = std::max(cameraHeight, 0.0f);  // a camera below the ground counts as being on the ground
  const float shareOfFarFog = ShareBetween(MinCameraHeight, MaxCameraHeight, height);
  // std::lerp would go on beyond its ends for a share outside 0 to 1, so the fog depends on
  // ShareBetween keeping to that range.
  return {std::lerp(MinLightingData.StartFog, MaxFogData.StartFog, shareOfFarFog),
          std::lerp(MinLightingData.EndFog, MaxFogData.EndFog, shareOfFarFog),
          DataBinding::Mix(MinLightingData.FogColor, MaxFogData.FogColor, shareOfFarFog)};
}

}  // namespace Zendrik::Game
