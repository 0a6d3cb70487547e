#pragma once

#include "Engine/Objects/World.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

namespace Zendrik::Game {

// For a scene that is shown over that of a game state. Unlike a state's, its root comes back active.
template <class TRoot>
class OverlaySceneLoader : public IStateSceneLoader<TRoot> {
 public:
  Awaiter<TRoot*> Load(CancellationToken token, LoadProgress progress) override {
    const SceneContainer opened = co_await _scenes.OpenScene(LoadSceneDescription(_key), true, progress);
    if (token.IsCancelled() || !MayShow()) {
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
  // The key is one of SceneKeys.
  OverlaySceneLoader(SceneManager& scenes, const SceneStage& stage, std::string_view key)
      : _scenes(scenes), _stage(stage), _key(key) {}

  // Asked once the scene has loaded.
  virtual bool MayShow() const { return true; }

 private:
  SceneManager& _scenes;
  const SceneStage& _stage;
  const std::string_view _key;
};

}  // namespace Zendrik::Game
