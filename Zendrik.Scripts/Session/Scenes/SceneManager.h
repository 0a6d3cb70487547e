#pragma once

#include <string>
#include <vector>

#include "AssetManagement/SceneLoader.h"
#include "Engine/Scopes/Service.h"
#include "Zendrik.Scripts/Session/Scenes/SceneDescriptions.h"

// Opens and closes the scenes of the game. Several can be open at the same time:
//
//   SceneContainer opened = co_await scenes.OpenScene(SceneDescriptions::GetPvpSceneDescription());
//   PvpSceneRoot* root = opened.SceneInstance->Find<PvpSceneRoot>();
//   scenes.CloseSceneByIdAndForget(SceneKeys::Pvp);
namespace Zendrik::Game {

struct SceneContainer {
  Engine::Ref<Engine::Scene> SceneInstance;  // null after the scene has been closed
  std::string Id;

  // Creates the objects of a scene that was opened with `activateOnLoad` = false.
  void Activate() const;
};

// When a scene is closed, all that was loaded for it is unloaded too. Scenes can be closed twice without harm.
class SceneManager : public Engine::Service {
 public:
  // The same id can be opened several times.
  Framework::Awaiter<SceneContainer> OpenScene(LoadSceneDescription description, bool activateOnLoad = true,
                                               AssetManagement::Progress<AssetManagement::LoadStatus> status = {});

  Framework::Awaiter<> CloseSceneAsync(SceneContainer container);
  void CloseSceneAndForget(const SceneContainer& container) { Framework::Forget(CloseSceneAsync(container)); }
  Framework::Awaiter<> CloseSceneByIdAsync(std::string_view id);
  void CloseSceneByIdAndForget(std::string_view id) { Framework::Forget(CloseSceneByIdAsync(id)); }
  // Scenes that are still loading are closed as soon as they are loaded. Whoever waits for them gets a CancelledError.
  void CloseAll();

  // In the order in which the scenes were opened.
  const std::vector<SceneContainer>& LoadedScenes() const { return _loadedScenes; }

 private:
  std::vector<SceneContainer> _loadedScenes;
  unsigned _timesAllClosed = 0;  // tells OpenScene whether CloseAll was called meanwhile
};

}  // namespace Zendrik::Game
