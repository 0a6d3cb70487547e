#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapCutsceneController.h"

#include "Zendrik.Scripts/Features/Board/Locations/NewLocationModel.h"
#include "Zendrik.Scripts/Features/Hud/FeatureTutorialChecker.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {
const Services<GlobalMapCutsceneController> services;
}  // namespace

// When the map opens, the camera looks at the bases if the player comes from there or a lesson needs it, and otherwise
// at the player's location.
GlobalMapCutsceneController::GlobalMapCutsceneController(ClientData& clientData, GlobalMapSceneProvider& scene,
                                                         NewLocationModel& newLocation,
                                                         FeatureTutorialChecker& tutorial,
                                                         AutoRewardScreenViewModel& screen)
    : _clientData(clientData), _root(scene.Root()), _newLocation(newLocation), _tutorial(tutorial), _screen(screen) {
  if (MustLookAtBases()) {
    LookAtBases();
  } else {
    _root->SetCameraToCharacter();
    _root->RefreshCurrentBuildersPin();  // lights the markers of the bases that the player has reached
  }
}

bool GlobalMapCutsceneController::MustLookAtBases() const {
  const bool isNeededByLesson = _tutorial.CheckTutorialOnCameraCanMoveStep();
  const bool comesFromBase = _clientData.InitialGlobalMapFocus == GlobalMapFocus::Builder;
  return isNeededByLesson || comesFromBase;
}

// Makes the camera look at the last base that the player has finished.
void GlobalMapCutsceneController::LookAtBases() {
  const bool isFlyingToNextBase = _root->IsAnimationPlaying();
  if (isFlyingToNextBase) return;  // don't disturb the flight
  const int lastFinished = _root->CurrentBuilderIndex();
  _root->UpdateBuilderPins(lastFinished, /*immediately=*/true, /*addPlusOne=*/false);
}

// Called when the map opens. If there is a new location, the camera flies there.
Awaiter<> GlobalMapCutsceneController::StateActivateAsync(CancellationToken token) {
  _onMap = token;
  _requests = ActivateCutsceneTrigger.OnCall.Listen(On<&GlobalMapCutsceneController::OnCutsceneRequested>(this));

  // RequestLandingCutscene has set this before the map was opened.
  const bool hasNewLocation = _root->CameraSystem().CameraScenarioType == GlobalMapCameraScenarioType::LandingPins;
  if (hasNewLocation) {
    // The player needs the screen with the way back to the board. Usually, GlobalMapViewController has shown it
    // already.
    const auto showMineScreen = [&screen = _screen] { screen.Show(); };
    _root->ActivateLandingCutscene(_newLocation.NewLocationIndex.Value(), showMineScreen, token);
  } else if (MustLookAtBases()) {
    LookAtBases();
  }
  co_return;
}

// Called when a lesson asks for a flight of the camera.
void GlobalMapCutsceneController::OnCutsceneRequested(const GlobalMapCameraScenarioType& type) {
  if (type == GlobalMapCameraScenarioType::BuilderPins) _root->ActivateBuilderCutscene();
  if (type == GlobalMapCameraScenarioType::LandingPins)
    _root->ActivateLandingCutscene(_newLocation.NewLocationIndex.Value(), {}, _onMap);
}

void GlobalMapCutsceneController::StateDeactivate() {
  _requests = {};
  if (!_root) return;            // the map's scene has been closed
  _root->CameraSystem().Lock();  // stops the camera, if it is still flying
  _root->ResetCameraScenario();  // lets the player drag the map when they open it again
}

}  // namespace Zendrik::Game
