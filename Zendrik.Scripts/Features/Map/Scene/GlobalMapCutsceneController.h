#pragma once

#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class AutoRewardScreenViewModel;
struct ClientData;
class FeatureTutorialChecker;
struct NewLocationModel;

// Decides where the camera is when the map opens, and starts its flight to a new location.
class GlobalMapCutsceneController : public IStateActivatable<GlobalMapState> {
 public:
  GlobalMapCutsceneController(ClientData& clientData, GlobalMapSceneProvider& scene, NewLocationModel& newLocation,
                              FeatureTutorialChecker& tutorial, AutoRewardScreenViewModel& screen);

  // Lessons call this to start a cut-scene.
  Tools::Trigger1<GlobalMapCameraScenarioType> ActivateCutsceneTrigger;

  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override;

 private:
  bool MustLookAtBases() const;
  void LookAtBases();
  void OnCutsceneRequested(const GlobalMapCameraScenarioType& type);

  ClientData& _clientData;
  const Ref<GlobalMapSceneRoot> _root;
  NewLocationModel& _newLocation;
  FeatureTutorialChecker& _tutorial;
  AutoRewardScreenViewModel& _screen;
  CancellationToken _onMap;  // is cancelled when the player leaves the map
  Framework::Subscription _requests;
};

}  // namespace Zendrik::Game
