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

void BuilderNpcsTextsContainer::PopulateTerms(int builderIndex, int phrasesCount) {
  NpcLocalizeTerms.clear();
  for (int phrase = 1; phrase <= phrasesCount; ++phrase) {
    NpcLocalizeTerms.push_back(fmt::format("Dialogs/shelter_{0}_npc_phrase_{1}", builderIndex, phrase));
  }
}

void BuilderLandingCustomizationData::DeclareFields(Framework::Fields<BuilderLandingCustomizationData> fields) {
  Members<&BuilderLandingCustomizationData::SourceData, &BuilderLandingCustomizationData::LightingData>()(fields);
}

LightingData BuilderLandingCustomizationData::GetLightningData() const {
  return SourceData ? LightingData.MergeWith(SourceData->LightingData) : LightingData;
}

FogData BuilderDefaultCustomizationData::FogAt(float cameraHeight) const {
  const float above = std::max(cameraHeight, 0.0f) - MinCameraHeight, range = MaxCameraHeight - MinCameraHeight;
  const float share = above <= 0 ? 0 : above >= range ? 1 : above / range;
  return {std::lerp(MinLightingData.StartFog, MaxFogData.StartFog, share),
          std::lerp(MinLightingData.EndFog, MaxFogData.EndFog, share),
          DataBinding::Mix(MinLightingData.FogColor, MaxFogData.FogColor, share)};
}

}  // namespace Zendrik::Game
