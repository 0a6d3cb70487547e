#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"

#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Framework/Promises/Together.h"

namespace Zendrik::Game {

const Engine::Services<SceneManager> services;

void SceneContainer::Activate() const {
  Engine::Assets::Current().Activate(*SceneInstance);
}

Framework::Awaiter<SceneContainer> SceneManager::OpenScene(
    LoadSceneDescription description, bool activateOnLoad,
    AssetManagement::Progress<AssetManagement::LoadStatus> status) {
  const unsigned timesAllClosedBefore = _timesAllClosed;
  Engine::Scene* scene = co_await AssetManagement::SceneLoader::LoadAsync(
      description.Key, Engine::Assets::Activation::Later, std::move(status));

  // If CloseAll was called while this scene was loading, it has to be closed too.
  const bool wereAllClosed = _timesAllClosed != timesAllClosedBefore;
  if (wereAllClosed) {
    CloseSceneAndForget({.SceneInstance = scene, .Id = ""});
    throw Framework::CancelledError();
  }

  if (activateOnLoad && scene) Engine::Assets::Current().Activate(*scene);
  co_return _loadedScenes.emplace_back(SceneContainer{scene, std::move(description.Id)});
}

void SceneManager::CloseAll() {
  ++_timesAllClosed;
  while (!_loadedScenes.empty()) CloseSceneAndForget(SceneContainer(_loadedScenes.back()));
}

Framework::Awaiter<> SceneManager::CloseSceneAsync(SceneContainer container) {
  std::erase_if(_loadedScenes, [&](const SceneContainer& open) {
    return open.SceneInstance.InstanceId() == container.SceneInstance.InstanceId();
  });
  if (container.SceneInstance) co_await AssetManagement::SceneLoader::ReleaseAsync(*container.SceneInstance);
}

Framework::Awaiter<> SceneManager::CloseSceneByIdAsync(std::string_view id) {
  // Closing a scene removes it from _loadedScenes, so this loop needs a copy of the list. The id is copied too, because
  // the caller may have passed the text `Id` of a scene in the list.
  const std::vector<SceneContainer> lastFirst(_loadedScenes.rbegin(), _loadedScenes.rend());
  const std::string wanted(id);
  std::vector<Framework::Awaiter<>> closing;
  for (const SceneContainer& open : lastFirst) {
    if (open.Id == wanted) closing.push_back(CloseSceneAsync(open));
  }
  return Framework::AllOf(std::move(closing));
}

}  // namespace Zendrik::Game
