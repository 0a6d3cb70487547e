#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapCutsceneController.h"

#include "Zendrik.Scripts/Features/Board/Locations/NewLocationModel.h"
#include "Zendrik.Scripts/Features/Hud/FeatureTutorialChecker.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {
const Services<GlobalMapCutsceneController> services;
}  // namespace

// Decides where the camera is when the map opens: at the bases, or at the player's location.
GlobalMapCutsceneController::GlobalMapCutsceneController(ClientData& clientData, GlobalMapSceneProvider& scene,
                                                         NewLocationModel& newLocation,
                                                         FeatureTutorialChecker& tutorial,
                                                         AutoRewardScreenViewModel& screen)
    : _clientData(clientData), _root(scene.Root()), _newLocation(newLocation), _tutorial(tutorial), _screen(screen) {
  if (TryShowBases()) return;
  _root->SetCameraToCharacter();
  _root->RefreshCurrentBuildersPin();  // lights the markers of the bases that the player has reached
}

// Makes the camera look at the bases if the map was opened from a base, or if a lesson needs them. Returns true in
// these two cases.
bool GlobalMapCutsceneController::TryShowBases() {
  const bool isNeededByLesson = _tutorial.CheckTutorialOnCameraCanMoveStep();
  const bool comesFromBase = _clientData.InitialGlobalMapFocus == GlobalMapFocus::Builder;
  if (!isNeededByLesson && !comesFromBase) return false;

  // Let the camera look at the last base that the player has finished (CurrentBuilderIndex), and light the markers up
  // to this base. But don't disturb the camera if it is already flying from this base to the next one.
  if (!_root->IsAnimationPlaying()) {
    _root->UpdateBuilderPins(_root->CurrentBuilderIndex(), /*immediately=*/true, /*addPlusOne=*/false);
  }
  return true;
}

// Called when the map opens. Starts the flight to a new location if there is one. Otherwise, shows the bases if the map
// was opened to show them.
Awaiter<> GlobalMapCutsceneController::StateActivateAsync(CancellationToken token) {
  _onMap = token;
  _requests = ActivateCutsceneTrigger.OnCall.Listen(On<&GlobalMapCutsceneController::OnCutsceneRequested>(this));

  // Before the board opened the map, it may have asked for a flight to a new location. After the flight, the screen of
  // the mine is shown.
  const bool hasNewLocation = _root->CameraSystem().CameraScenarioType == GlobalMapCameraScenarioType::LandingPins;
  if (hasNewLocation) {
    _root->ActivateLandingCutscene(
        _newLocation.NewLocationIndex.Value(), [&screen = _screen] { screen.Show(); }, token);
  } else {
    TryShowBases();  // does nothing if the map isn't there to show the bases
  }
  co_return;
}

// Called when a lesson asks for a flight of the camera: to the next base, or to a new location.
void GlobalMapCutsceneController::OnCutsceneRequested(const GlobalMapCameraScenarioType& type) {
  if (type == GlobalMapCameraScenarioType::BuilderPins) _root->ActivateBuilderCutscene();
  if (type == GlobalMapCameraScenarioType::LandingPins)
    _root->ActivateLandingCutscene(_newLocation.NewLocationIndex.Value(), {}, _onMap);
}

// Called when the map closes. Ends the present cut-scene, and no longer lets lessons start others.
void GlobalMapCutsceneController::StateDeactivate() {
  _requests = {};
  if (!_root) return;            // the map's scene has been closed
  _root->CameraSystem().Lock();  // stops the camera, if it is still flying
  _root->ResetCameraScenario();  // lets the player drag the map when they open it again
}

}  // namespace Zendrik::Game
