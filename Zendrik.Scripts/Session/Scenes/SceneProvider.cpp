#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"

namespace Zendrik::Game {

Awaiter<> ISceneProvider::Load(LoadProgress progress) {
  if (_pending) {
    Engine::Logger::LogWarning("Try to load scene multiple times, current load operation is in pending status!",
                               "client");
    co_return co_await _pending->GetAwaiter();
  }
  if (AnyRoot() && _isSceneLoaded.Value()) {
    Engine::Logger::LogError("Try to load scene that has already been loaded!", "client");
    co_return;
  }

  _cancellation = {};
  _pending.emplace();
  // This load's own: by the time it returns, another may have begun.
  const CancellationToken token = _cancellation.Token();
  ISceneRoot* root = nullptr;
  try {
    root = co_await LoadRoot(token, std::move(progress));
  } catch (const Framework::CancelledError&) {
    if (!token.IsCancelled()) {
      TakePending().ThrowException(std::current_exception());
      throw;
    }
  } catch (...) {
    if (!token.IsCancelled()) TakePending().ThrowException(std::current_exception());
    throw;
  }

  if (token.IsCancelled()) {
    // The loader may have got further than Unload knew. A later load's scene must stay.
    if (!_pending && !_isSceneLoaded.Value()) Framework::Forget(Unload());
    co_return;
  }
  _root = root;
  _rootObject = root ? &root->RootObject() : nullptr;
  Framework::Deferred<> pending = TakePending();
  _isSceneLoaded.SetValue(true);
  pending.Complete();
}

Awaiter<> ISceneProvider::Unload() {
  std::optional<Framework::Deferred<>> pending = std::exchange(_pending, std::nullopt);
  _rootObject = nullptr;
  _isSceneLoaded.SetValue(false);
  _cancellation.Cancel();
  Awaiter<> unloaded = UnloadRoot();
  if (pending) pending->Complete();
  return unloaded;
}

void ISceneProvider::Dispose() {
  Framework::Forget(Unload());
}

Framework::Deferred<> ISceneProvider::TakePending() {
  return *std::exchange(_pending, std::nullopt);
}

void ISceneRootController::Activate(ISceneRoot& root) {
  Engine::Scene& scene = *root.RootObject().Scene();
  scene.InWorld().SetActiveScene(scene);
  if (_air) Engine::RenderSettings::Current() = *_air;
  root.Activate(_stage);
  OnActivated(root);
}

void ISceneRootController::Deactivate(ISceneRoot& root) {
  _air = Engine::RenderSettings::Current();
  root.Deactivate();
  OnDeactivated(root);
}

void ISceneRootController::Dispose() {
  if (ISceneRoot* root = _provider.AnyRoot()) root->Dispose();
}

}  // namespace Zendrik::Game
