#pragma once

#include "Zendrik.Scripts/Features/Board/Scene/PathSceneRoot.h"
#include "Zendrik.Scripts/Features/Hud/IHudBoard.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"

// The board as a state of the game. All of these are services of the session, so the scene outlasts a visit to another
// state; it is loaded anew for another path.
namespace Zendrik::Game {

struct ClientData;
class GameStateMachineModel;
class InputService;
class ScenariosService;

class PathLoader : public IStateSceneLoader<PathSceneRoot> {
 public:
  PathLoader(AudioManager& audio, NavigationSystem& navigation, ScenariosService& scenarios, SceneManager& scenes,
             Shared::IUser& user, DeviceQualitySettingModel* quality, ClientData& clientData,
             GameStateMachineModel* states, InputService* input);
  ~PathLoader() override;

  Awaiter<PathSceneRoot*> Load(CancellationToken token, LoadProgress progress) override;
  Awaiter<> Unload() override;

 private:
  AudioManager& _audio;
  NavigationSystem& _navigation;
  ScenariosService& _scenarios;
  SceneManager& _scenes;
  Shared::IUser& _user;
  DeviceQualitySettingModel* _quality;
  ClientData& _clientData;
  GameStateMachineModel* _states;
  InputService* _input;
  SceneContainer _loadedScene;
  Ref<PathAreaViewDescription> _area;
};

struct PathSceneProvider : SceneProvider<PathLoader, PathSceneRoot>, IHudBoard {
  explicit PathSceneProvider(PathLoader& loader) : SceneProvider(loader) {}

  const Tools::Property<bool>& IsLoaded() const override { return IsSceneLoaded(); }
  Ref<UserCharacterMono> Character() const override;
  bool IsStepPlaying() const override { return Root() && Root()->IsStepPlaying.Value(); }
};

struct PathSceneRootController : SceneRootController<PathSceneProvider> {
  using SceneRootController::SceneRootController;
};

class PathState final : public SceneState<PathSceneProvider> {
 public:
  PathState(PathSceneProvider& scene, PathSceneRootController& root, DefaultStateStrategy& strategy)
      : SceneState(scene, root, strategy, ScopeNames::Path) {}
};

// Where the objects that the board makes are put.
class PathRootProvider {
 public:
  explicit PathRootProvider(PathSceneProvider& scene) : _scene(scene) {}
  // Throws while the scene is not loaded.
  Engine::Object& Root() const;

 private:
  PathSceneProvider& _scene;
};

}  // namespace Zendrik::Game
