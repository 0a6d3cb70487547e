#pragma once

#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class AutoRewardScreenViewModel;
struct ClientData;
class FeatureTutorialChecker;
struct NewLocationModel;

// Decides where the camera starts and which cut-scene plays. A service of the map's scope.
class GlobalMapCutsceneController : public IStateActivatable<GlobalMapState> {
 public:
  GlobalMapCutsceneController(ClientData& clientData, GlobalMapSceneProvider& scene, NewLocationModel& newLocation,
                              FeatureTutorialChecker& tutorial, AutoRewardScreenViewModel& screen);

  // For story lines.
  Tools::Trigger1<GlobalMapCameraScenarioType> ActivateCutsceneTrigger;

  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override;

 private:
  bool TryShowBases();
  void OnCutsceneRequested(const GlobalMapCameraScenarioType& type);

  ClientData& _clientData;
  const Ref<GlobalMapSceneRoot> _root;
  NewLocationModel& _newLocation;
  FeatureTutorialChecker& _tutorial;
  AutoRewardScreenViewModel& _screen;
  CancellationToken _onMap;
  Framework::Subscription _requests;
};

}  // namespace Zendrik::Game
