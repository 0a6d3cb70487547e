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

// An open scene and its id.
struct SceneContainer {
  Engine::Ref<Engine::Scene> SceneInstance;  // null after the scene has been closed
  std::string Id;

  // Creates the objects of a scene that was opened with `activateOnLoad` = false.
  void Activate() const;
};

// Keeps the list of open scenes. When a scene is closed, all that was loaded for it is unloaded too. Scenes that are
// already closed can be closed again without harm.
class SceneManager : public Engine::Service {
 public:
  // Loads a scene and waits for it. The same id can be opened several times.
  Framework::Awaiter<SceneContainer> OpenScene(LoadSceneDescription description, bool activateOnLoad = true,
                                               AssetManagement::Progress<AssetManagement::LoadStatus> status = {});

  Framework::Awaiter<> CloseSceneAsync(SceneContainer container);
  void CloseSceneAndForget(const SceneContainer& container) { Framework::Forget(CloseSceneAsync(container)); }
  // Closes all scenes with this id.
  Framework::Awaiter<> CloseSceneByIdAsync(std::string_view id);
  void CloseSceneByIdAndForget(std::string_view id) { Framework::Forget(CloseSceneByIdAsync(id)); }
  // Closes all scenes, because the game is loaded again. Scenes that are still loading are closed as soon as they are
  // loaded, and whoever waits for them gets a CancelledError.
  void CloseAll();

  // Returns the open scenes, in the order in which they were opened. Those that are just closing are not included.
  const std::vector<SceneContainer>& LoadedScenes() const { return _loadedScenes; }

 private:
  std::vector<SceneContainer> _loadedScenes;
  unsigned _timesAllClosed = 0;  // tells OpenScene whether CloseAll was called meanwhile
};

}  // namespace Zendrik::Game
