#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Orvane.Tools/Reactive/Property.h"

// Decides how much detail the game shows on this device, so that it also runs smoothly on slow ones. Effects that need
// a lot of time, such as grass, look at the current profile of the DeviceQualitySettingModel.
namespace Zendrik::Game {

// The number of each value, such as 0 for UltraLow, is also the number of the engine's quality level.
enum class QualityTier : std::uint8_t { UltraLow, Low, Medium, High, UltraHigh };
enum class TargetFrameRate : std::uint8_t { FPS_30 = 30, FPS_45 = 45, FPS_60 = 60 };

// How much detail the game shows on devices of a certain speed.
struct DeviceQualityProfile : Engine::DataAsset {
  static constexpr std::string_view ReflectionShaderKeyword = "_GLOBAL_KEYWORD_IS_REFLECTION";
  static constexpr std::string_view UnlitShaderKeyword = "_GLOBAL_KEYWORD_UNLIT";

  Game::QualityTier QualityTier = Game::QualityTier::UltraLow;
  // The devices for which the profile is meant: names of phones, or parts of the names of graphics chips.
  std::vector<std::string> Profiles;
  Game::TargetFrameRate TargetFrameRate = Game::TargetFrameRate::FPS_30;
  float QualityDetailGrass = 0;  // how dense the grass is, from 0 for none to 1
  int QualityMeshGrass = 0;      // which of the meshes for grass is used
  bool EnableRealtimeReflections = false;
  bool ShaderUnit = false;  // simplifies the light
  bool EnableHighQualityPin = false;
  bool Vibration = false;  // whether the device vibrates until the player changes this setting

  // Makes the engine draw with this profile.
  void Change() const;

  static void DeclareFields(Framework::Fields<DeviceQualityProfile> fields);
};

// All profiles, as listed in the asset "device_quality_profiles".
struct DeviceQualityProfiles : Engine::DataAsset {
  Engine::Ref<DeviceQualityProfile> DefaultProfile;
  std::vector<Engine::Ref<DeviceQualityProfile>> Profiles;

  // Returns DefaultProfile if no other profile is meant for this phone or this graphics chip.
  const DeviceQualityProfile& SelectDeviceQualityProfile(std::string_view model, std::string_view graphicsDevice) const;

  static void DeclareFields(Framework::Fields<DeviceQualityProfiles> fields);
};

// Keeps the profile and the frame rate that the player has chosen, and stores them for the next start of the game.
class DeviceQualitySettingModel {
 public:
  static constexpr std::string_view SelectedProfileNameKey = "quality_profile";
  static constexpr std::string_view SelectedFrameRateKey = "quality_profile_frame_rate";

  // At the first start, takes the profile that is meant for this device. `profiles` must exist longer than the model.
  explicit DeviceQualitySettingModel(const DeviceQualityProfiles& profiles);

  const Tools::Property<const DeviceQualityProfile*>& Profile() const { return _profile; }
  const DeviceQualityProfile& CurrentProfile() const { return *_profile.Value(); }
  Game::TargetFrameRate TargetFrameRate() const { return _frameRate; }

  // Throws a KeyNotFoundError if no profile has this quality.
  const DeviceQualityProfile& GetProfileByTier(QualityTier tier) const;
  // This also changes the frame rate to that of the profile.
  void SetQuality(QualityTier tier);
  void SetTargetFrameRate(Game::TargetFrameRate frameRate);
  // Makes the engine use the current profile and frame rate.
  void ChangeAll() const;

 private:
  const DeviceQualityProfiles& _profiles;
  Tools::Property<const DeviceQualityProfile*> _profile;
  Game::TargetFrameRate _frameRate;
};

}  // namespace Zendrik::Game
