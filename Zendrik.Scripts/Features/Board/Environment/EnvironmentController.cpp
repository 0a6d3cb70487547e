#include "Zendrik.Scripts/Features/Board/Environment/EnvironmentController.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Board/Dice/DiceMono.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardViewDescriptions.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"
#include "Zendrik.Scripts/World/Characters/CharacterAnimationMono.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Environment/SceneLighting.h"

namespace Zendrik::Game {

const Services<PathEnvironmentController> services;

// Called when the player leaves the board: sets the board's light and weather to those that the player's path has now.
void EnvironmentController::StateDeactivate() {
  // The player may leave before everything has been loaded, or after the scene has been closed.
  const bool isLoaded = _scene.Root() && _area.AreaViewDescription();
  if (isLoaded) Forget(UpdateEnvironment({}));
}

void EnvironmentController::Dispose() {
  ++_updates;  // so that a call of UpdateWeather that is still waiting does nothing more
  _weatherAssets.Dispose();
  ReleaseWeather();
}

Awaiter<> EnvironmentController::UpdateEnvironment(CancellationToken token) {
  if (token.IsCancelled()) co_return;
  const Shared::EnvironmentData& environment = _user.CurrentPath().EnvironmentData;
  const LandingZoneDayCycleType timeOfDay = ToLandingZoneDayCycleType(environment.CurrentTimeOfDay());
  const CustomizationChunkData* const look = _area.AreaViewDescription()->GetCustomizationChunkData(timeOfDay);
  if (!look) throw Framework::InvalidOperationError("The area has no look for the time of day");
  SetLightningDataToLandingScene(*look);
  _camera.Camera().Background = look->LightingData.FogColor;  // so that distant ground fades into the sky
  co_await UpdateWeather(environment.CurrentWeatherId.Value().value_or(std::string(environment.NoWeather)), token);
}

void EnvironmentController::SetLightningDataToLandingScene(const CustomizationChunkData& look) {
  const GraphicsContainerMono& graphics = *_scene.Root()->GraphicsContainerMono;
  SceneLightingSystem::ApplyLightingToScene(look.LightingData, nullptr, graphics.MainLight.Get(),
                                            graphics.Volume.Get());
}

Awaiter<> EnvironmentController::UpdateWeather(std::string weatherId, CancellationToken token) {
  if (weatherId == _lastWeather && _weatherObject) {
    Engine::Logger::Log("Weather not changed");
    co_return;
  }

  // This call has to wait below until the weather is loaded. If the weather changes again meanwhile, a later call
  // raises `_updates`, and this call has to end.
  const int update = ++_updates;
  const bool hasChanged = weatherId != _lastWeather;
  _lastWeather = weatherId;
  // If the weather hasn't changed, an earlier call has loaded it, but couldn't show it. What that call has loaded is
  // used below.
  if (hasChanged) ReleaseWeather();
  if (weatherId == Shared::EnvironmentData::NoWeather) co_return;

  if (!_weatherDescription) {
    const auto description = co_await ViewDescriptionManager::GetViewDescription<WeatherViewDescription>(weatherId);
    // The weather has changed again while this description was being loaded.
    if (update != _updates) {
      if (description) ViewDescriptionManager::Release(description);
      co_return;
    }
    _weatherDescription = description;
  }
  if (!_weatherDescription) {
    Engine::Logger::LogError(fmt::format("Not found description for weather '{}'", weatherId));
    co_return;
  }
  if (_weatherDescription->Prefab.Key.empty()) {
    Engine::Logger::LogError(fmt::format("Prefab for weather '{}' not assigned", weatherId));
    co_return;
  }

  Engine::Object* prefab = nullptr;
  try {
    prefab = co_await _weatherAssets.LoadAssetAsync(_weatherDescription->Prefab);
  } catch (const std::exception&) {
    // If a later call has released the weather meanwhile, loading fails, which is no error.
    if (update == _updates) throw;
  }
  if (!prefab || update != _updates || token.IsCancelled() || !_scene.Root()) co_return;
  _weatherObject = WeatherRoot().AddChild(prefab->Clone());
}

void EnvironmentController::ReleaseWeather() {
  if (_weatherObject) {
    Engine::Logger::Log("Weather object destroyed");
    Engine::Destroy(*_weatherObject);
  }
  if (!_weatherDescription) return;
  Engine::Logger::Log("Release weather asset");
  ViewDescriptionManager::Release(std::exchange(_weatherDescription, nullptr));
  _weatherAssets.ReleaseAll();
}

Engine::Object& PathEnvironmentController::WeatherRoot() const {
  return *_scene.Root()->WeatherRoot;
}

// The character has a lamp, which is only on when it is dark.
void PathEnvironmentController::SetLightningDataToLandingScene(const CustomizationChunkData& look) {
  const PathSceneRoot& root = *_scene.Root();
  root.DiceMono->SetDiceTintColor(look.LightingData.DiceTintColorEnvironmentAssociation);
  root.Character->AdditionalLightObjectsContainer->SetObjectActive(look.LightingData.IsAdditionalCharacterLightNeeded);
  EnvironmentController::SetLightningDataToLandingScene(look);
}

}  // namespace Zendrik::Game
