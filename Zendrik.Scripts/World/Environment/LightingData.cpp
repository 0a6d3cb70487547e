/*
 * Names the fields of a lighting record for loading, and combines two records into a new one.
 * MergeWith copies this record and then fills the groups it lacks from the other, so neither
 * source is changed.
 */
#include "Zendrik.Scripts/World/Environment/LightingData.h"

#include "Engine/Classes/FieldTypes.h"

namespace Zendrik::Game {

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

// This record has priority over `other`. If both have fog, with StartFog 10 here and 20 there, the
// result keeps 10 and the rest of this fog. The tint of the dice has no flag, so it stays that of
// this record.
LightingData LightingData::MergeWith(const LightingData& other) const {
  LightingData merged = *this;
  // This flag has no values that belong to it, so it is enough if either record sets it.
  merged.IsAdditionalCharacterLightNeeded |= other.IsAdditionalCharacterLightNeeded;
  if (!IsCustomEnvironmentLighting) {
    // The flag is copied along with its values, so the result can be merged again: in a chain of
    // merges, the first record that has the group wins. If neither has it, the flag stays false.
    merged.IsCustomEnvironmentLighting = other.IsCustomEnvironmentLighting;
    merged.SkyColor = other.SkyColor;
    merged.EquatorColor = other.EquatorColor;
    merged.GroundColor = other.GroundColor;
  }
  if (!IsCustomDirectionalLighting) {
    merged.IsCustomDirectionalLighting = other.IsCustomDirectionalLighting;
    merged.DirectionalColor = other.DirectionalColor;
    merged.DirectionalIntensity = other.DirectionalIntensity;
    merged.ShadowStrength = other.ShadowStrength;
    merged.Rotation = other.Rotation;
  }
  if (!IsCustomFog) {
    merged.IsCustomFog = other.IsCustomFog;
    merged.StartFog = other.StartFog;
    merged.EndFog = other.EndFog;
    merged.FogColor = other.FogColor;
  }
  if (!IsCustomPostProcessing) {
    merged.IsCustomPostProcessing = other.IsCustomPostProcessing;
    merged.PostProcessing = other.PostProcessing;
  }
  if (!IsCustomCookie) {  // the shadows of clouds
    merged.IsCustomCookie = other.IsCustomCookie;
    merged.TextureCookie = other.TextureCookie;
    merged.UvTilling = other.UvTilling;
    merged.UvSpeed = other.UvSpeed;
    merged.UvRotation = other.UvRotation;
  }
  if (!IsCustomCameraBackground) {
    merged.IsCustomCameraBackground = other.IsCustomCameraBackground;
    merged.CameraBackground = other.CameraBackground;
  }
  return merged;
}

}  // namespace Zendrik::Game
