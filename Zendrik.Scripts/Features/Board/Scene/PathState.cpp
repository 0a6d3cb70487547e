#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Board/Camera/CameraSway.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathDataProvider.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

const Services<PathLoader, PathSceneProvider, PathSceneRootController, PathState, PathRootProvider, PathDataProvider>
    services;

}  // namespace

PathLoader::PathLoader(AudioManager& audio, NavigationSystem& navigation, ScenariosService& scenarios,
                       SceneManager& scenes, Shared::IUser& user, DeviceQualitySettingModel* quality,
                       ClientData& clientData, GameStateMachineModel* states, InputService* input)
    : _audio(audio),
      _navigation(navigation),
      _scenarios(scenarios),
      _scenes(scenes),
      _user(user),
      _quality(quality),
      _clientData(clientData),
      _states(states),
      _input(input) {}

PathLoader::~PathLoader() {
  if (_area) ViewDescriptionManager::Release(_area);
}

// Loads the scene of the board. Returns null if the token was cancelled meanwhile, because the player doesn't go to the
// board any more.
Awaiter<PathSceneRoot*> PathLoader::Load(CancellationToken token, LoadProgress progress) {
  if (_loadedScene.SceneInstance) co_await _scenes.CloseSceneAsync(_loadedScene);  // of an earlier call, if still open
  const std::string& pathId = _user.CurrentPath().Path().Id();
  const SceneContainer scene = co_await _scenes.OpenScene(SceneDescriptions::GetPathSceneDescription(pathId),
                                                          /*activateOnLoad=*/true, progress);
  _loadedScene = scene;
  // If the scene couldn't be loaded, `root` is null, and its first use throws an error.
  const Ref<PathSceneRoot> root = scene.SceneInstance ? scene.SceneInstance->Find<PathSceneRoot>() : nullptr;

  if (!token.IsCancelled()) {
    root->Deactivate();  // the scene stays hidden until the player enters the board

    // PrepareScene needs the description of how the area looks.
    KeepArea(co_await PathAreaViewDescriptionHelper::GetCurrentPathAreaViewDescription(_user));
  }

  // The player may have gone elsewhere while the scene or the area was being loaded.
  if (token.IsCancelled()) {
    co_await _scenes.CloseSceneAsync(scene);
    co_return nullptr;
  }

  PrepareScene(*root);
  _scenarios.Start();  // starts the scenarios that have waited for the board

  auto* const look = _clientData.SelfCustomizationBuilder;
  if (look) co_await look->FullRebuildCharacter();

  co_await Engine::NextFrame();  // let all of this run for a frame before the player sees it
  co_return root.Get();
}

void PathLoader::KeepArea(Ref<PathAreaViewDescription> area) {
  if (_area) ViewDescriptionManager::Release(_area);
  _area = area;
}

void PathLoader::PrepareScene(PathSceneRoot& scene) const {
  const int areaSeed = static_cast<int>(_user.GetCounter("path_area_seed").Amount());
  const Shared::TimeOfDay timeOfDay = _user.CurrentPath().EnvironmentData.CurrentTimeOfDay();
  scene.GeneratePath({*_area, _audio, _navigation, _quality, areaSeed, ToLandingZoneDayCycleType(timeOfDay)});

  // Without input, as in some tests, the camera doesn't swing.
  if (_states && _input) scene.CameraSwayMono->Init(*_states, *_input, _scenarios);
}

Awaiter<> PathLoader::Unload() {
  // Don't look for the scene by the player's path, because the player may already be on another path.
  if (_loadedScene.SceneInstance) _scenes.CloseSceneAndForget(_loadedScene);
  co_return;
}

Ref<UserCharacterMono> PathSceneProvider::Character() const {
  return Root() ? Root()->Character : nullptr;
}

Engine::Object& PathRootProvider::Root() const {
  if (!_scene.Root()) throw Framework::InvalidOperationError("The scene of the board is not loaded");
  return _scene.Root()->PathGenerator->Owner();
}

}  // namespace Zendrik::Game
