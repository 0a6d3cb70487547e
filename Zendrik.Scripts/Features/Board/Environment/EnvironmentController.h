#pragma once

#include <string>

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Board/Areas/AreaLook.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class CameraObject;
class PathAreaViewDescriptionProvider;
struct PathSceneProvider;
struct WeatherViewDescription;

// When the player enters a scene, gives it the light and the weather that the player's path has now, such as night and
// rain. There is one such controller for the board, and one for the arena.
class EnvironmentController : public virtual Hooks::StateActivatable, public IDisposable {
 public:
  EnvironmentController(Shared::IUser& user, PathSceneProvider& scene, CameraObject& camera,
                        PathAreaViewDescriptionProvider& area)
      : _scene(scene), _user(user), _camera(camera), _area(area) {}

  Awaiter<> StateActivateAsync(CancellationToken token) override { return UpdateEnvironment(std::move(token)); }
  void StateDeactivate() override;
  void Dispose() override;

 protected:
  Awaiter<> UpdateEnvironment(CancellationToken token);
  virtual Engine::Object& WeatherRoot() const = 0;
  virtual void SetLightningDataToLandingScene(const CustomizationChunkData& look);

  PathSceneProvider& _scene;

 private:
  Awaiter<> UpdateWeather(std::string weatherId, CancellationToken token);
  void ReleaseWeather();

  Shared::IUser& _user;
  CameraObject& _camera;
  PathAreaViewDescriptionProvider& _area;
  AssetManagement::AssetLoader<Engine::Object> _weatherAssets;
  Ref<WeatherViewDescription> _weatherDescription;
  Ref<Engine::Object> _weatherObject;
  std::string _lastWeather;
  int _updates = 0;  // how often the weather has been set; if two changes overlap, only the last one is shown
};

// For the board, the die and the character are lit, too.
class PathEnvironmentController final : public EnvironmentController, public IStateActivatable<PathState> {
 public:
  using EnvironmentController::EnvironmentController;

  // Call this when the time of day or the weather has changed while the player is on the board.
  Awaiter<> UpdatePathEnvironment(CancellationToken token) { return UpdateEnvironment(std::move(token)); }

 private:
  Engine::Object& WeatherRoot() const override;
  void SetLightningDataToLandingScene(const CustomizationChunkData& look) override;
};

}  // namespace Zendrik::Game
