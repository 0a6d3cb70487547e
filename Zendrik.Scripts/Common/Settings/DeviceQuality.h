#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Orvane.Tools/Reactive/Property.h"

// How finely the game is drawn on this device. Costly effects follow the model's profile.
namespace Zendrik::Game {

// The value is the engine's quality level.
enum class QualityTier : std::uint8_t { UltraLow, Low, Medium, High, UltraHigh };
enum class TargetFrameRate : std::uint8_t { FPS_30 = 30, FPS_45 = 45, FPS_60 = 60 };

// Known by its name.
struct DeviceQualityProfile : Engine::DataAsset {
  static constexpr std::string_view ReflectionShaderKeyword = "_GLOBAL_KEYWORD_IS_REFLECTION";
  static constexpr std::string_view UnlitShaderKeyword = "_GLOBAL_KEYWORD_UNLIT";

  Game::QualityTier QualityTier = Game::QualityTier::UltraLow;
  std::vector<std::string> Profiles;  // models of devices, and parts of the names of graphics devices
  Game::TargetFrameRate TargetFrameRate = Game::TargetFrameRate::FPS_30;
  float QualityDetailGrass = 0;  // 0 for no grass
  int QualityMeshGrass = 0;
  bool EnableRealtimeReflections = false;
  bool ShaderUnit = false;
  bool EnableHighQualityPin = false;
  bool Vibration = false;  // of settings that are new

  // Gives the engine its level and keywords.
  void Change() const;

  static void DeclareFields(Framework::Fields<DeviceQualityProfile> fields);
};

// The asset "device_quality_profiles".
struct DeviceQualityProfiles : Engine::DataAsset {
  Engine::Ref<DeviceQualityProfile> DefaultProfile;
  std::vector<Engine::Ref<DeviceQualityProfile>> Profiles;

  // The first that has a pattern for the device, or else the default one, whose patterns don't count.
  const DeviceQualityProfile& SelectDeviceQualityProfile(std::string_view model, std::string_view graphicsDevice) const;

  static void DeclareFields(Framework::Fields<DeviceQualityProfiles> fields);
};

// A service of the lobby. The profile and the frame rate are kept between runs.
class DeviceQualitySettingModel {
 public:
  static constexpr std::string_view SelectedProfileNameKey = "quality_profile";
  static constexpr std::string_view SelectedFrameRateKey = "quality_profile_frame_rate";

  // Applies what was in force last time, or else what suits the device. The profiles outlive it.
  explicit DeviceQualitySettingModel(const DeviceQualityProfiles& profiles);

  const Tools::Property<const DeviceQualityProfile*>& Profile() const { return _profile; }
  const DeviceQualityProfile& CurrentProfile() const { return *_profile.Value(); }
  Game::TargetFrameRate TargetFrameRate() const { return _frameRate; }

  // The last of the tier; throws when there is none.
  const DeviceQualityProfile& GetProfileByTier(QualityTier tier) const;
  // Another tier brings its own frame rate.
  void SetQuality(QualityTier tier);
  void SetTargetFrameRate(Game::TargetFrameRate frameRate);
  void ChangeAll() const;

 private:
  const DeviceQualityProfiles& _profiles;
  Tools::Property<const DeviceQualityProfile*> _profile;
  Game::TargetFrameRate _frameRate;
};

}  // namespace Zendrik::Game
