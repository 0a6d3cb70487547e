#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapCutsceneController.h"

#include "Zendrik.Scripts/Features/Board/Locations/NewLocationModel.h"
#include "Zendrik.Scripts/Features/Hud/FeatureTutorialChecker.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {
const Services<GlobalMapCutsceneController> services;
}  // namespace

GlobalMapCutsceneController::GlobalMapCutsceneController(ClientData& clientData, GlobalMapSceneProvider& scene,
                                                         NewLocationModel& newLocation,
                                                         FeatureTutorialChecker& tutorial,
                                                         AutoRewardScreenViewModel& screen)
    : _clientData(clientData), _root(scene.Root()), _newLocation(newLocation), _tutorial(tutorial), _screen(screen) {
  if (TryShowBases()) return;
  _root->SetCameraToCharacter();
  _root->RefreshCurrentBuildersPin();
}

bool GlobalMapCutsceneController::TryShowBases() {
  if (!_tutorial.CheckTutorialOnCameraCanMoveStep() && _clientData.InitialGlobalMapFocus != GlobalMapFocus::Builder) {
    return false;
  }
  // The flight from a finished base may have begun already.
  if (!_root->IsAnimationPlaying()) _root->UpdateBuilderPins(_root->CurrentBuilderIndex(), true, false);
  return true;
}

Awaiter<> GlobalMapCutsceneController::StateActivateAsync(CancellationToken token) {
  _onMap = token;
  _requests = ActivateCutsceneTrigger.OnCall.Listen(On<&GlobalMapCutsceneController::OnCutsceneRequested>(this));
  if (_root->CameraSystem().CameraScenarioType == GlobalMapCameraScenarioType::LandingPins) {
    _root->ActivateLandingCutscene(
        _newLocation.NewLocationIndex.Value(), [&screen = _screen] { screen.Show(); }, token);
  } else {
    TryShowBases();
  }
  co_return;
}

void GlobalMapCutsceneController::OnCutsceneRequested(const GlobalMapCameraScenarioType& type) {
  if (type == GlobalMapCameraScenarioType::BuilderPins) _root->ActivateBuilderCutscene();
  if (type == GlobalMapCameraScenarioType::LandingPins)
    _root->ActivateLandingCutscene(_newLocation.NewLocationIndex.Value(), {}, _onMap);
}

void GlobalMapCutsceneController::StateDeactivate() {
  _requests = {};
  if (!_root) return;
  _root->CameraSystem().Lock();
  // However it was left, the next visit finds a camera that can be dragged.
  _root->ResetCameraScenario();
}

}  // namespace Zendrik::Game
