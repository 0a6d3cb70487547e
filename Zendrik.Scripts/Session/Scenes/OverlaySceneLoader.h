#pragma once

#include "Engine/Objects/World.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

namespace Zendrik::Game {

// Loads a scene that is shown over the scene of the current game state, such as the scene of a chance card.
template <class TRoot>
class OverlaySceneLoader : public IStateSceneLoader<TRoot> {
 public:
  Awaiter<TRoot*> Load(CancellationToken token, LoadProgress progress) override {
    const SceneContainer opened =
        co_await _scenes.OpenScene(LoadSceneDescription(_key), /*activateOnLoad=*/true, progress);
    const bool isStillWanted = !token.IsCancelled() && MayShow();
    if (!isStillWanted) {
      co_await _scenes.CloseSceneAsync(opened);
      co_return nullptr;
    }

    Engine::Scene& scene = *opened.SceneInstance;
    scene.InWorld().SetActiveScene(scene);
    const Ref<TRoot> root = scene.Find<TRoot>();
    root->Activate(_stage);
    co_return root.Get();
  }
  Awaiter<> Unload() override {
    _scenes.CloseSceneByIdAndForget(_key);
    return Framework::ToAsync();
  }

 protected:
  // `key` is one of SceneKeys.
  OverlaySceneLoader(SceneManager& scenes, const SceneStage& stage, std::string_view key)
      : _scenes(scenes), _stage(stage), _key(key) {}

  // If this returns false, the loaded scene is closed again.
  virtual bool MayShow() const { return true; }

 private:
  SceneManager& _scenes;
  const SceneStage& _stage;
  const std::string_view _key;
};

}  // namespace Zendrik::Game
