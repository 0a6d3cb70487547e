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

  // This token tells the code below whether Unload has cancelled this load. `_pending` can't tell it: by then, it may
  // belong to the next load.
  const CancellationToken token = _cancellation.Token();
  ISceneRoot* root = nullptr;
  try {
    root = co_await LoadRoot(token, std::move(progress));
  } catch (const Framework::CancelledError&) {
    // If Unload has cancelled this load, that is no error.
    if (!token.IsCancelled()) {
      TakePending().ThrowException(std::current_exception());
      throw;
    }
  } catch (...) {
    if (!token.IsCancelled()) TakePending().ThrowException(std::current_exception());
    throw;
  }

  if (token.IsCancelled()) {
    // Unload was called during this load, but the loader may have opened the scene after that.
    const bool hasAnotherLoad = _pending || _isSceneLoaded.Value();
    if (!hasAnotherLoad) Framework::Forget(Unload());
    co_return;
  }

  _root = root;
  _rootObject = root ? &root->RootObject() : nullptr;
  Framework::Deferred<> pending = TakePending();
  _isSceneLoaded.SetValue(true);
  pending.Complete();
}

Awaiter<> ISceneProvider::Unload() {
  // Reset these members before Cancel, which may let an interrupted Load go on at once. Load takes them as a sign that
  // a newer Load has begun, and would leave the scene open if it has just been opened.
  std::optional<Framework::Deferred<>> interruptedLoad = std::exchange(_pending, std::nullopt);
  _rootObject = nullptr;
  _isSceneLoaded.SetValue(false);

  _cancellation.Cancel();
  Awaiter<> unloaded = UnloadRoot();  // closes the scene if it is open

  // Others may have waited for the same load. They go on now, without a scene.
  if (interruptedLoad) interruptedLoad->Complete();
  return unloaded;
}

void ISceneProvider::Dispose() {
  Framework::Forget(Unload());
}

Framework::Deferred<> ISceneProvider::TakePending() {
  return *std::exchange(_pending, std::nullopt);
}

// If the scene was shown before, it gets back the light and the fog that it had then.
void ISceneRootController::Activate(ISceneRoot& root) {
  Engine::Scene& scene = *root.RootObject().Scene();
  scene.InWorld().SetActiveScene(scene);
  if (_lightWhenHidden) Engine::RenderSettings::Current() = *_lightWhenHidden;
  root.Activate(_stage);  // the camera and the screens
  OnActivated(root);
}

void ISceneRootController::Deactivate(ISceneRoot& root) {
  _lightWhenHidden = Engine::RenderSettings::Current();
  root.Deactivate();
  OnDeactivated(root);
}

void ISceneRootController::Dispose() {
  ISceneRoot* const root = _provider.AnyRoot();
  if (root) root->Dispose();
}

}  // namespace Zendrik::Game
