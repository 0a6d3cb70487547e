// The light of a base, and how the player's finger moves the camera.
#include "Zendrik.Scripts/Features/Base/Scene/BuilderLighting.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderHooks.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"

namespace Zendrik::Game {

// Sets the light of a base, and makes the fog fit the height of the camera.
class BuilderLightDataController final : public IAnyBaseActivatable {
 public:
  explicit BuilderLightDataController(ShownBuilder& shown) : _shown(shown) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    const BuilderSceneRoot* const root = _shown.Root();
    if (!root) co_return;
    _rules = root->BuilderViewDescription->BuilderCustomizationData;

    // MinLightingData is the light of the base, with the fog for the lowest height of the camera.
    root->LightingDataController->SetLightingData(_rules->DefaultData.MinLightingData);

    // The fog depends on the height of the camera.
    _cameraMoved = root->CameraSystem->CameraPointUpdated.Listen(On<&BuilderLightDataController::FitFogToHeight>(this));
    FitFogToHeight(*root->CameraSystem);
  }
  void StateDeactivate() override { _cameraMoved = {}; }

 private:
  void FitFogToHeight(ICameraPositionContext& camera) {
    if (!_rules) return;  // the light and the fog of this base; null if the base has been unloaded
    const BuilderDefaultCustomizationData& light = _rules->DefaultData;  // how the base looks to its owner
    const bool hasOwnFog = light.MinLightingData.IsCustomFog;
    if (!hasOwnFog) return;

    const FogData fog = light.FogAt(camera.CameraPosition().Y);
    Engine::RenderSettings& settings = Engine::RenderSettings::Current();
    settings.FogStart = fog.StartFog;
    settings.FogEnd = fog.EndFog;
    settings.FogColor = fog.FogColor;
  }

  ShownBuilder& _shown;
  Ref<BuilderCustomizationRules> _rules;
  Subscription _cameraMoved;
};

// Tells the camera whether the player's finger is on the scene, and not on a button or a window. Only then, the finger
// can drag the camera.
class CheckBuilderCameraInputController final : public IAnyBaseActivatable {
 public:
  CheckBuilderCameraInputController(ShownBuilder& shown, InputService& input) : _shown(shown), _input(input) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    if (_shown.Root()) _camera = _shown.Root()->CameraSystem;
    _finger.Listen(_input.Finger0().Started, [this](auto&) { AllowCameraDrag(!_input.IsOnButtonOrWindow()); });
    _finger.Listen(_input.Finger0().Cancelled, [this](auto&) { AllowCameraDrag(false); });
    return Framework::ToAsync();
  }

  void StateDeactivate() override {
    _finger.ClearBindings();
    AllowCameraDrag(false);
  }

 private:
  void AllowCameraDrag(bool isAllowed) const {
    if (_camera) _camera->MovementCameraData.IsTouching = isAllowed;
  }

  ShownBuilder& _shown;
  InputService& _input;
  Ref<CameraSystemControllerMono> _camera;
  Bindings _finger;
};

const Services<BuilderLightDataController, CheckBuilderCameraInputController> services;

}  // namespace Zendrik::Game
