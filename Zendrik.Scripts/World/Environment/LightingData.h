#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// How a scene is lit. Each group of values counts only where its flag is set.
struct LightingData {
  bool IsAdditionalCharacterLightNeeded = false;
  Color DiceTintColorEnvironmentAssociation{0.9f, 0.9f, 0.9f, 1};

  bool IsCustomEnvironmentLighting = false;
  Color SkyColor{0, 0, 0, 0}, EquatorColor{0, 0, 0, 0}, GroundColor{0, 0, 0, 0};

  bool IsCustomDirectionalLighting = false;
  Color DirectionalColor{1, 0.9176471f, 0.7372549f, 1};
  float DirectionalIntensity = 5, ShadowStrength = 0.85f;
  Vector3 Rotation{56, 27, 153};  // of the sun, in degrees

  bool IsCustomFog = false;
  float StartFog = 0, EndFog = 0;
  Color FogColor{0, 0, 0, 0};

  bool IsCustomPostProcessing = false;
  Ref<DataAsset> PostProcessing;

  bool IsCustomCookie = false;
  Ref<Engine::Texture> TextureCookie;
  Vector2 UvTilling, UvSpeed;
  float UvRotation = 0;

  bool IsCustomCameraBackground = false;
  Color CameraBackground{0.3843137f, 0.5019608f, 0.5372549f, 1};

  Engine::Vector4 UV() const { return {UvTilling.X, UvTilling.Y, UvSpeed.X, UvSpeed.Y}; }
  // This one, with the other's groups where it has none of its own.
  LightingData MergeWith(const LightingData& other) const;

  static void DeclareFields(Framework::Fields<LightingData> fields);
};

struct FogData {
  float StartFog = 0, EndFog = 0;
  Color FogColor;

  static constexpr Members<&FogData::StartFog, &FogData::EndFog, &FogData::FogColor> DeclareFields;
};

}  // namespace Zendrik::Game
