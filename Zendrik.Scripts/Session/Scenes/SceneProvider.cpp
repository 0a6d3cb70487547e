#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"

#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"

namespace Zendrik::Game {

// Loads the scene, unless it is loaded or being loaded already.
Awaiter<> ISceneProvider::Load(LoadProgress progress) {
  // If the scene is being loaded already, wait for that load.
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

  // Unload cancels this token, and sets _pending to null. After that, _pending may belong to another load.
  const CancellationToken token = _cancellation.Token();
  ISceneRoot* root = nullptr;
  try {
    root = co_await LoadRoot(token, std::move(progress));
  } catch (const Framework::CancelledError&) {
    // If Unload has cancelled this load, that is no error. Otherwise, all who wait for the scene get the exception.
    if (!token.IsCancelled()) {
      TakePending().ThrowException(std::current_exception());
      throw;
    }
  } catch (...) {
    if (!token.IsCancelled()) TakePending().ThrowException(std::current_exception());
    throw;
  }

  if (token.IsCancelled()) {
    // The loader may have opened the scene after Unload was called, so it is unloaded once more. But if there is
    // another load by now, its scene has to stay.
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

// Unloads the scene. If the scene is still being loaded, those who wait for it go on, but get no scene.
Awaiter<> ISceneProvider::Unload() {
  // While Load is running, _pending is set, and others may wait for it.
  std::optional<Framework::Deferred<>> waiting = std::exchange(_pending, std::nullopt);
  _rootObject = nullptr;
  _isSceneLoaded.SetValue(false);

  // Stop a load that is under way. This comes after the lines above: if the cancelled Load finds _pending or
  // _isSceneLoaded set, it takes this for the work of a newer load.
  _cancellation.Cancel();

  Awaiter<> unloaded = UnloadRoot();
  if (waiting) waiting->Complete();
  return unloaded;
}

void ISceneProvider::Dispose() {
  Framework::Forget(Unload());
}

Framework::Deferred<> ISceneProvider::TakePending() {
  return *std::exchange(_pending, std::nullopt);
}

// Shows the scene. If the scene was shown before, it gets the light and the fog that it had then (`_air`). _stage holds
// the camera and the screens.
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
  ISceneRoot* const root = _provider.AnyRoot();
  if (root) root->Dispose();
}

}  // namespace Zendrik::Game
