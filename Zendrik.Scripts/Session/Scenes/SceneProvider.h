#pragma once

#include <optional>

#include "AssetManagement/Progress.h"
#include "Engine/Rendering/Light.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// Each scene of a game state has three services in the session. The loader opens it, the provider keeps it, and the
// root controller shows and hides it:
//
//   class PathLoader : public IStateSceneLoader<PathSceneRoot> { ... };
//   struct PathSceneProvider : SceneProvider<PathLoader, PathSceneRoot> { using SceneProvider::SceneProvider; };
//   struct PathSceneRootController : SceneRootController<PathSceneProvider> {
//     using SceneRootController::SceneRootController;
//   };
namespace Zendrik::Game {

using LoadProgress = AssetManagement::Progress<AssetManagement::LoadStatus>;

// Opens and closes the scene whose root is a TRoot (see SceneRoot.h).
template <class TRoot>
class IStateSceneLoader : public virtual Service {
 public:
  // If the token is cancelled meanwhile, the loader closes the scene again and returns null.
  virtual Awaiter<TRoot*> Load(CancellationToken token, LoadProgress progress) = 0;
  virtual Awaiter<> Unload() = 0;
};

class ISceneProvider : public IDisposable {
 public:
  const Tools::Property<bool>& IsSceneLoaded() const { return _isSceneLoaded; }
  ISceneRoot* AnyRoot() const { return _rootObject ? _root : nullptr; }

  // If the scene is already being loaded, the caller waits for this load, and gets its error if it fails. If Unload is
  // called meanwhile, Load ends without an error, but there is no scene.
  virtual Awaiter<> Load(LoadProgress progress = {});
  // IsSceneLoaded is false at once.
  virtual Awaiter<> Unload();
  void Dispose() override;

 protected:
  virtual Awaiter<ISceneRoot*> LoadRoot(CancellationToken token, LoadProgress progress) = 0;
  virtual Awaiter<> UnloadRoot() = 0;

 private:
  // Returns _pending and clears it.
  Framework::Deferred<> TakePending();

  Tools::Property<bool> _isSceneLoaded;
  std::optional<Framework::Deferred<>> _pending;  // for those who wait for the present load
  Framework::CancellationSource _cancellation;
  ISceneRoot* _root = nullptr;
  Engine::Ref<Engine::Object> _rootObject;
};

template <class TLoader, class TSceneRoot>
class SceneProvider : public ISceneProvider {
 public:
  using RootType = TSceneRoot;

  explicit SceneProvider(TLoader& loader) : _sceneLoader(loader) {}
  TSceneRoot* Root() const { return static_cast<TSceneRoot*>(AnyRoot()); }

 private:
  Awaiter<ISceneRoot*> LoadRoot(CancellationToken token, LoadProgress progress) final {
    co_return co_await _sceneLoader.Load(std::move(token), std::move(progress));
  }
  Awaiter<> UnloadRoot() final { return _sceneLoader.Unload(); }

  IStateSceneLoader<TSceneRoot>& _sceneLoader;
};

class ISceneRootController : public IDisposable {
 public:
  void Activate(ISceneRoot& root);
  void Deactivate(ISceneRoot& root);
  void Dispose() final;

 protected:
  ISceneRootController(const SceneStage& stage, ISceneProvider& provider) : _stage(stage), _provider(provider) {}
  virtual void OnActivated(ISceneRoot& root) = 0;
  virtual void OnDeactivated(ISceneRoot& root) = 0;

  const SceneStage& _stage;

 private:
  ISceneProvider& _provider;
  // The old light is shown again at once, because the game state sets a new one only after a frame or two.
  std::optional<Engine::RenderSettings> _lightWhenHidden;
};

template <class TProvider>
class SceneRootController : public ISceneRootController {
 public:
  using Root = typename TProvider::RootType;

  SceneRootController(const SceneStage& stage, TProvider& provider) : ISceneRootController(stage, provider) {}

 protected:
  virtual void OnActivate(Root&) {}
  virtual void OnDeactivate(Root&) {}

 private:
  void OnActivated(ISceneRoot& root) final { OnActivate(static_cast<Root&>(root)); }
  void OnDeactivated(ISceneRoot& root) final { OnDeactivate(static_cast<Root&>(root)); }
};

}  // namespace Zendrik::Game
