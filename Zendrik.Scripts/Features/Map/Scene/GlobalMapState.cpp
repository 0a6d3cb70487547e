#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"

#include "Zendrik.Scripts/Features/Map/Bases/BaseMarkers.h"
#include "Zendrik.Scripts/Features/Map/Locations/PinComponents.h"

namespace Zendrik::Game {

// The scene stays hidden until the player opens the map.
Awaiter<GlobalMapSceneRoot*> GlobalMapLoader::Load(CancellationToken token, LoadProgress progress) {
  const SceneContainer scene =
      co_await _scenes.OpenScene(SceneDescriptions::GetGlobalMapDescription(), /*activateOnLoad=*/true, progress);
  if (token.IsCancelled()) {
    co_await _scenes.CloseSceneAsync(scene);
    co_return nullptr;
  }
  const Ref<GlobalMapSceneRoot> root = scene.SceneInstance->Find<GlobalMapSceneRoot>();
  for (const auto& marker : root->Holder->Pins) marker->Init(_quality, _audio);
  root->Init(_input, _camera, _user, _topPanel);
  root->Deactivate();
  co_return root.Get();
}

Awaiter<> GlobalMapLoader::Unload() {
  _scenes.CloseSceneByIdAndForget(SceneKeys::GlobalMap);
  co_return;
}

int GlobalMapSceneProvider::LandingPinCount() const {
  return Root() ? static_cast<int>(Root()->Holder->LandingPinsHolderMono->LandingPins.size()) : 0;
}

// GlobalMapCutsceneController starts the flight when the map opens.
void GlobalMapSceneProvider::RequestLandingCutscene() {
  if (Root()) Root()->CameraSystem().CameraScenarioType = GlobalMapCameraScenarioType::LandingPins;
}

// Shows the scene of the map when the map opens, and hides it when the map closes.
struct GlobalMapSceneRootController : SceneRootController<GlobalMapSceneProvider> {
  using SceneRootController::SceneRootController;
};

class GlobalMapState final : public SceneState<GlobalMapSceneProvider> {
 public:
  GlobalMapState(GlobalMapSceneProvider& scene, GlobalMapSceneRootController& root,
                 SelfScopeManagerStateStrategy& strategy)
      : SceneState(scene, root, strategy, ScopeNames::GlobalMap) {}
};

namespace {
const Services<GlobalMapLoader, GlobalMapSceneProvider, GlobalMapSceneRootController, GlobalMapState> services;
}  // namespace

}  // namespace Zendrik::Game
