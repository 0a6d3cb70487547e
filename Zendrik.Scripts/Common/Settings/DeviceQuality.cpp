#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"

#include <fmt/format.h>

#include "Engine/Application/Application.h"
#include "Engine/Application/Device.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Rendering/Quality.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<DeviceQualityProfile, DeviceQualityProfiles> classes;

// A keyword is a switch for how the engine draws, such as for reflections.
void ToggleShaderKeyword(bool isEnabled, std::string_view keyword) {
  if (isEnabled) {
    Engine::Quality::Keywords.emplace(keyword);
  } else {
    Engine::Quality::Keywords.erase(std::string(keyword));
  }
}

Engine::RenderPipelineSettings PipelineOf(QualityTier tier) {
  switch (tier) {
    case QualityTier::UltraLow:
      return {.RenderScale = 0.5f, .IsHdr = false};  // half as many pixels in each direction, and simpler colours
    case QualityTier::Low:
      return {.RenderScale = 0.75f, .IsHdr = false};
    case QualityTier::Medium:
      return {};  // all pixels and colours
    default:
      return {.SampleCount = 4};  // also smooths the edges
  }
}

Engine::Preferences& QualityPreferences() {
  return Engine::Application::Current().Preferences();
}

const DeviceQualityProfile& SavedOrSuitingProfile(const DeviceQualityProfiles& profiles) {
  const std::string savedName = QualityPreferences().GetString(DeviceQualitySettingModel::SelectedProfileNameKey);
  for (const Engine::Ref<DeviceQualityProfile>& profile : profiles.Profiles) {
    if (!savedName.empty() && profile->Name() == savedName) return *profile;
  }

  const Engine::DeviceInfo& device = Engine::DeviceInfo::Current();
  return profiles.SelectDeviceQualityProfile(device.Model, device.GraphicsDevice);
}

}  // namespace

void DeviceQualityProfile::Change() const {
  Engine::Quality::Level = static_cast<int>(QualityTier);
  Engine::Quality::Pipeline() = PipelineOf(QualityTier);
  ToggleShaderKeyword(EnableRealtimeReflections, ReflectionShaderKeyword);
  ToggleShaderKeyword(ShaderUnit, UnlitShaderKeyword);
}

void DeviceQualityProfile::DeclareFields(Framework::Fields<DeviceQualityProfile> fields) {
  using Self = DeviceQualityProfile;
  Framework::Members<&Self::QualityTier, &Self::Profiles, &Self::TargetFrameRate, &Self::QualityDetailGrass,
                     &Self::QualityMeshGrass, &Self::EnableRealtimeReflections, &Self::ShaderUnit,
                     &Self::EnableHighQualityPin, &Self::Vibration>()(fields);
}

const DeviceQualityProfile& DeviceQualityProfiles::SelectDeviceQualityProfile(std::string_view model,
                                                                              std::string_view graphicsDevice) const {
  for (const Engine::Ref<DeviceQualityProfile>& profile : Profiles) {
    // The default profile is taken only if no other one fits.
    if (profile.Get() == DefaultProfile.Get()) continue;

    // The profile's list `Profiles` has the names of phones, and parts of the names of graphics chips.
    for (const std::string& device : profile->Profiles) {
      const bool isThisChip = graphicsDevice.find(device) != graphicsDevice.npos;
      if (isThisChip || model == device) return *profile;
    }
  }
  return *DefaultProfile;
}

void DeviceQualityProfiles::DeclareFields(Framework::Fields<DeviceQualityProfiles> fields) {
  Framework::Members<&DeviceQualityProfiles::DefaultProfile, &DeviceQualityProfiles::Profiles>()(fields);
}

DeviceQualitySettingModel::DeviceQualitySettingModel(const DeviceQualityProfiles& profiles)
    : _profiles(profiles), _profile(&SavedOrSuitingProfile(profiles)) {
  // At the first start no frame rate is stored, and GetInt returns 0.
  const auto savedRate = static_cast<std::uint8_t>(QualityPreferences().GetInt(SelectedFrameRateKey));
  _frameRate = savedRate != 0 ? static_cast<Game::TargetFrameRate>(savedRate) : CurrentProfile().TargetFrameRate;

  // Store both, so that the next start uses the same ones, even if the player never chooses any.
  QualityPreferences().SetString(SelectedProfileNameKey, CurrentProfile().Name());
  QualityPreferences().SetInt(SelectedFrameRateKey, static_cast<int>(_frameRate));
  ChangeAll();  // makes the engine draw with this profile and frame rate
}

const DeviceQualityProfile& DeviceQualitySettingModel::GetProfileByTier(QualityTier tier) const {
  for (auto profile = _profiles.Profiles.rbegin(); profile != _profiles.Profiles.rend(); ++profile) {
    if ((*profile)->QualityTier == tier) return **profile;
  }
  throw Framework::KeyNotFoundError(fmt::format("Cannot find profile by tier {0}", Framework::EnumName(tier)));
}

void DeviceQualitySettingModel::SetQuality(QualityTier tier) {
  if (tier == CurrentProfile().QualityTier) return;
  const DeviceQualityProfile& profile = GetProfileByTier(tier);
  SetTargetFrameRate(profile.TargetFrameRate);
  QualityPreferences().SetString(SelectedProfileNameKey, profile.Name());
  _profile.SetValue(&profile);
  profile.Change();  // makes the engine draw with this quality
}

void DeviceQualitySettingModel::SetTargetFrameRate(Game::TargetFrameRate frameRate) {
  if (_frameRate == frameRate) return;
  _frameRate = frameRate;
  QualityPreferences().SetInt(SelectedFrameRateKey, static_cast<int>(frameRate));
  Engine::Time::SetTargetFrameRate(static_cast<int>(frameRate));
}

void DeviceQualitySettingModel::ChangeAll() const {
  CurrentProfile().Change();
  Engine::Time::SetTargetFrameRate(static_cast<int>(_frameRate));
}

}  // namespace Zendrik::Game
