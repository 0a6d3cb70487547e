#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"

#include <fmt/format.h>

#include "Engine/Application/Application.h"
#include "Engine/Application/Device.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Rendering/Quality.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<DeviceQualityProfile, DeviceQualityProfiles> classes;

void ToggleShaderKeyword(bool isEnabled, std::string_view keyword) {
  if (isEnabled) {
    Engine::Quality::Keywords.emplace(keyword);
  } else {
    Engine::Quality::Keywords.erase(std::string(keyword));
  }
}

Engine::RenderPipelineSettings PipelineOf(QualityTier tier) {
  if (tier == QualityTier::UltraLow) return {.RenderScale = 0.5f, .IsHdr = false};
  if (tier == QualityTier::Low) return {.RenderScale = 0.75f, .IsHdr = false};
  return {.SampleCount = tier == QualityTier::Medium ? 1 : 4};
}

Engine::Preferences& QualityPreferences() {
  return Engine::Application::Current().Preferences();
}

const DeviceQualityProfile& SavedOrSuitingProfile(const DeviceQualityProfiles& profiles) {
  const std::string saved = QualityPreferences().GetString(DeviceQualitySettingModel::SelectedProfileNameKey);
  for (const Engine::Ref<DeviceQualityProfile>& profile : profiles.Profiles) {
    if (!saved.empty() && profile->Name() == saved) return *profile;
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
    if (profile.Get() == DefaultProfile.Get()) continue;
    for (const std::string& pattern : profile->Profiles) {
      if (graphicsDevice.find(pattern) != graphicsDevice.npos || model == pattern) return *profile;
    }
  }
  return *DefaultProfile;
}

void DeviceQualityProfiles::DeclareFields(Framework::Fields<DeviceQualityProfiles> fields) {
  Framework::Members<&DeviceQualityProfiles::DefaultProfile, &DeviceQualityProfiles::Profiles>()(fields);
}

DeviceQualitySettingModel::DeviceQualitySettingModel(const DeviceQualityProfiles& profiles)
    : _profiles(profiles), _profile(&SavedOrSuitingProfile(profiles)) {
  const auto saved = static_cast<std::uint8_t>(QualityPreferences().GetInt(SelectedFrameRateKey));
  _frameRate = saved != 0 ? static_cast<Game::TargetFrameRate>(saved) : CurrentProfile().TargetFrameRate;
  QualityPreferences().SetString(SelectedProfileNameKey, CurrentProfile().Name());
  QualityPreferences().SetInt(SelectedFrameRateKey, static_cast<int>(_frameRate));
  ChangeAll();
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
  profile.Change();
}

void DeviceQualitySettingModel::SetTargetFrameRate(Game::TargetFrameRate frameRate) {
  if (std::exchange(_frameRate, frameRate) == frameRate) return;
  QualityPreferences().SetInt(SelectedFrameRateKey, static_cast<int>(frameRate));
  Engine::Time::SetTargetFrameRate(static_cast<int>(frameRate));
}

void DeviceQualitySettingModel::ChangeAll() const {
  CurrentProfile().Change();
  Engine::Time::SetTargetFrameRate(static_cast<int>(_frameRate));
}

}  // namespace Zendrik::Game
