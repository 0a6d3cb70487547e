#pragma once

#include <string>
#include <vector>

#include "AssetManagement/SceneLoader.h"
#include "Engine/Scopes/Service.h"
#include "Zendrik.Scripts/Session/Scenes/SceneDescriptions.h"

// Opens the scenes of the game beside each other, and closes them one by one or by id:
//
//   SceneContainer opened = co_await scenes.OpenScene(SceneDescriptions::GetPvpSceneDescription());
//   PvpSceneRoot* root = opened.SceneInstance->Find<PvpSceneRoot>();
//   scenes.CloseSceneByIdAndForget(SceneKeys::Pvp);
namespace Zendrik::Game {

struct SceneContainer {
  Engine::Ref<Engine::Scene> SceneInstance;  // absent once it is closed
  std::string Id;

  // For a scene that was opened without activation, and has no objects until then.
  void Activate() const;
};

// Closing a scene also releases its content. Closing what is closed, or closing, is harmless.
class SceneManager : public Engine::Service {
 public:
  // An id may be open more than once.
  Framework::Awaiter<SceneContainer> OpenScene(LoadSceneDescription description, bool activateOnLoad = true,
                                               AssetManagement::Progress<AssetManagement::LoadStatus> status = {});

  Framework::Awaiter<> CloseSceneAsync(SceneContainer container);
  void CloseSceneAndForget(const SceneContainer& container) { Framework::Forget(CloseSceneAsync(container)); }
  Framework::Awaiter<> CloseSceneByIdAsync(std::string_view id);
  void CloseSceneByIdAndForget(std::string_view id) { Framework::Forget(CloseSceneByIdAsync(id)); }
  // At a reload, and also those that are still loading: who has asked for them is gone.
  void CloseAll();

  // In the order in which they were opened. A scene leaves as soon as it begins to close.
  const std::vector<SceneContainer>& LoadedScenes() const { return _loadedScenes; }

 private:
  std::vector<SceneContainer> _loadedScenes;
  unsigned _timesAllClosed = 0;
};

}  // namespace Zendrik::Game
