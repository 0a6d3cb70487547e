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

// Returns how far a value lies on the way from `lowest` to `highest`: 0 for `lowest` and everything below it, and 1 for
// `highest` and everything above it.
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

// Lists the keys of the phrases that the people of this base say. The phrases are numbered from 1.
void BuilderNpcsTextsContainer::PopulateTerms(int builderIndex, int phrasesCount) {
  NpcLocalizeTerms.clear();
  for (int phrase = 1; phrase <= phrasesCount; ++phrase) {
    NpcLocalizeTerms.push_back(fmt::format("Dialogs/shelter_{0}_npc_phrase_{1}", builderIndex, phrase));
  }
}

void BuilderLandingCustomizationData::DeclareFields(Framework::Fields<BuilderLandingCustomizationData> fields) {
  Members<&BuilderLandingCustomizationData::SourceData, &BuilderLandingCustomizationData::LightingData>()(fields);
}

// Returns the light that an attacker sees. What LightingData leaves out is taken from an area of the board
// (`SourceData`), if there is one.
LightingData BuilderLandingCustomizationData::GetLightningData() const {
  return SourceData ? LightingData.MergeWith(SourceData->LightingData) : LightingData;
}

// Returns the fog for this height of the camera: the near fog (MinLightingData) at the lowest height, the far fog
// (MaxFogData) at the greatest height, and a mixture between them.
FogData BuilderDefaultCustomizationData::FogAt(float cameraHeight) const {
  const float height = std::max(cameraHeight, 0.0f);  // a camera below the ground counts as being on the ground
  const float shareOfFarFog = ShareBetween(MinCameraHeight, MaxCameraHeight, height);
  return {std::lerp(MinLightingData.StartFog, MaxFogData.StartFog, shareOfFarFog),
          std::lerp(MinLightingData.EndFog, MaxFogData.EndFog, shareOfFarFog),
          DataBinding::Mix(MinLightingData.FogColor, MaxFogData.FogColor, shareOfFarFog)};
}

}  // namespace Zendrik::Game
