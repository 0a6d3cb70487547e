#pragma once

#include "Zendrik.Scripts/Features/Board/Scene/PathSceneRoot.h"
#include "Zendrik.Scripts/Features/Hud/IHudBoard.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/States/SceneState.h"

// The game state in which the player is on the board. The board's scene stays loaded while the player is elsewhere,
// such as in the base. It is loaded again only when the player goes to another path.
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
  void KeepArea(Ref<PathAreaViewDescription> area);
  void PrepareScene(PathSceneRoot& scene) const;

  AudioManager& _audio;
  NavigationSystem& _navigation;
  ScenariosService& _scenarios;
  SceneManager& _scenes;
  Shared::IUser& _user;
  DeviceQualitySettingModel* _quality;
  ClientData& _clientData;
  GameStateMachineModel* _states;  // null where the board is tested without the rest of the game, like _input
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

// Gives the parent of all objects that are added to the board's scene.
class PathRootProvider {
 public:
  explicit PathRootProvider(PathSceneProvider& scene) : _scene(scene) {}
  Engine::Object& Root() const;

 private:
  PathSceneProvider& _scene;
};

}  // namespace Zendrik::Game
