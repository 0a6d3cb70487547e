#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// Each group of values begins with a flag, such as IsCustomFog. If the flag is false, the record says nothing about
// this group, and the scene stays as it is.
struct LightingData {
  bool IsAdditionalCharacterLightNeeded = false;
  Color DiceTintColorEnvironmentAssociation{0.9f, 0.9f, 0.9f, 1};  // the colour of the light that falls on the dice

  // The light that comes from everywhere.
  bool IsCustomEnvironmentLighting = false;
  Color SkyColor{0, 0, 0, 0}, EquatorColor{0, 0, 0, 0}, GroundColor{0, 0, 0, 0};

  // The sun.
  bool IsCustomDirectionalLighting = false;
  Color DirectionalColor{1, 0.9176471f, 0.7372549f, 1};
  float DirectionalIntensity = 5, ShadowStrength = 0.85f;
  Vector3 Rotation{56, 27, 153};  // in degrees

  // The fog begins at the distance StartFog from the camera, and hides everything from EndFog on.
  bool IsCustomFog = false;
  float StartFog = 0, EndFog = 0;
  Color FogColor{0, 0, 0, 0};

  // How the colours of the whole picture are changed.
  bool IsCustomPostProcessing = false;
  Ref<DataAsset> PostProcessing;  // a PostProcessingProfile

  // The shadows of clouds that move over the ground. The renderer doesn't draw them.
  bool IsCustomCookie = false;
  Ref<Engine::Texture> TextureCookie;
  Vector2 UvTilling, UvSpeed;
  float UvRotation = 0;

  bool IsCustomCameraBackground = false;
  Color CameraBackground{0.3843137f, 0.5019608f, 0.5372549f, 1};

  // The value of the shader property "_UVScrollCookie".
  Engine::Vector4 UV() const { return {UvTilling.X, UvTilling.Y, UvSpeed.X, UvSpeed.Y}; }
  // Groups of values that this record doesn't have, such as the fog, are taken from `other`.
  LightingData MergeWith(const LightingData& other) const;

  static void DeclareFields(Framework::Fields<LightingData> fields);
};

struct FogData {
  float StartFog = 0, EndFog = 0;
  Color FogColor;

  static constexpr Members<&FogData::StartFog, &FogData::EndFog, &FogData::FogColor> DeclareFields;
};

}  // namespace Zendrik::Game
