#include "Zendrik.Scripts/World/Environment/LightingData.h"

#include "Engine/Classes/FieldTypes.h"

namespace Zendrik::Game {

// Lists the fields that the game's JSON files can set.
void LightingData::DeclareFields(Framework::Fields<LightingData> fields) {
  using Self = LightingData;
  Members<&Self::IsAdditionalCharacterLightNeeded, &Self::DiceTintColorEnvironmentAssociation,
          &Self::IsCustomEnvironmentLighting, &Self::SkyColor, &Self::EquatorColor, &Self::GroundColor,
          &Self::IsCustomDirectionalLighting, &Self::DirectionalColor, &Self::DirectionalIntensity,
          &Self::ShadowStrength, &Self::Rotation, &Self::IsCustomFog, &Self::StartFog, &Self::EndFog, &Self::FogColor,
          &Self::IsCustomPostProcessing, &Self::PostProcessing, &Self::IsCustomCookie, &Self::TextureCookie,
          &Self::UvTilling, &Self::UvSpeed, &Self::UvRotation, &Self::IsCustomCameraBackground,
          &Self::CameraBackground>()(fields);
}

// Returns a copy of this record of how a scene is lit. The groups of values that this record leaves out, such as the
// fog, are taken from `other`.
LightingData LightingData::MergeWith(const LightingData& other) const {
  using Self = LightingData;
  LightingData merged = *this;

  // Copies a group of values from `other`, unless this record has this group already. For example, the flag IsCustomFog
  // says whether a record has a fog, and `values` are then StartFog, EndFog and FogColor. The last line copies each of
  // them.
  const auto fill = [&](bool Self::* flag, auto... values) {
    const bool hasGroup = this->*flag;
    if (hasGroup) return;
    merged.*flag = other.*flag;
    ((merged.*values = other.*values), ...);
  };
  merged.IsAdditionalCharacterLightNeeded |= other.IsAdditionalCharacterLightNeeded;
  fill(&Self::IsCustomEnvironmentLighting, &Self::SkyColor, &Self::EquatorColor, &Self::GroundColor);
  fill(&Self::IsCustomDirectionalLighting, &Self::DirectionalColor, &Self::DirectionalIntensity, &Self::ShadowStrength,
       &Self::Rotation);
  fill(&Self::IsCustomFog, &Self::StartFog, &Self::EndFog, &Self::FogColor);
  fill(&Self::IsCustomPostProcessing, &Self::PostProcessing);
  fill(&Self::IsCustomCookie, &Self::TextureCookie, &Self::UvTilling, &Self::UvSpeed, &Self::UvRotation);
  fill(&Self::IsCustomCameraBackground, &Self::CameraBackground);
  return merged;
}

}  // namespace Zendrik::Game
