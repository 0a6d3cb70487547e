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

// Returns the light that an attacker sees. If `SourceData` names an area of the board, the settings that this base
// leaves out are taken from there.
LightingData BuilderLandingCustomizationData::GetLightningData() const {
  return SourceData ? LightingData.MergeWith(SourceData->LightingData) : LightingData;
}

// Returns the fog for this height of the camera: the near fog (MinLightingData) at the lowest height, the far fog
// (MaxFogData) at the greatest height, and a mixture between them.
FogData BuilderDefaultCustomizationData::FogAt(float cameraHeight) const {
  const float height = std::max(cameraHeight, 0.0f);  // a camera below the ground counts as being on the ground
  const float aboveLowest = height - MinCameraHeight;
  const float range = MaxCameraHeight - MinCameraHeight;
  float shareOfFarFog = 0;
  if (aboveLowest <= 0) {
    shareOfFarFog = 0;
  } else if (aboveLowest >= range) {
    shareOfFarFog = 1;
  } else {
    shareOfFarFog = aboveLowest / range;
  }
  return {std::lerp(MinLightingData.StartFog, MaxFogData.StartFog, shareOfFarFog),
          std::lerp(MinLightingData.EndFog, MaxFogData.EndFog, shareOfFarFog),
          DataBinding::Mix(MinLightingData.FogColor, MaxFogData.FogColor, shareOfFarFog)};
}

}  // namespace Zendrik::Game
