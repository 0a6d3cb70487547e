#pragma once

#include <functional>

#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapCamera.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"

namespace Zendrik::Game {

class TopPanelUIPresenter;

// The map's cut-scenes are flights of the camera from base to base and from location to location.
class GlobalMapSceneRoot : public SceneRoot, public CameraStateMachineHolder {
 public:
  using Callback = std::function<void()>;

  Ref<GlobalMapReferencesHolderMono> Holder;
  Tools::Trigger1<GlobalMapCameraScenarioType> AnimateCameraCutsceneCompleteTrigger;

  void Init(InputService& input, CameraObject& camera, Shared::IUser& user, TopPanelUIPresenter& topPanel);
  GlobalMapCameraSystem& CameraSystem() const { return *_cameraSystem; }
  // Returns the index of the last base that the player has finished, which is the one before the current base. Returns
  // -1 if the player is still at the first base.
  int CurrentBuilderIndex() const;
  // Returns true during the flight from one base to the next, until the next base's marker is lit.
  bool IsAnimationPlaying() const { return _animationCounter > 0; }

  void SetCameraToCharacter();
  // Lights the markers of all bases up to the current one, at once.
  void RefreshCurrentBuildersPin();
  // Makes the camera look at the base with the index `from`, and lights the markers up to this base. Then the camera
  // flies to the next base, whose marker lights up. If `immediately` is true, there is no flight, and the next marker
  // is lit only if `addPlusOne` is true.
  void UpdateBuilderPins(int from, bool immediately, bool addPlusOne, Callback onAnimationEnd = {});

  // The player can't drag the map until ResetCameraScenario is called.
  void ActivateBuilderCutscene(Callback builderAnimationEnd = {});
  // Flies from the player's location to another one. If the flight is cancelled, `callback` isn't called.
  void ActivateLandingCutscene(int pinIndex, Callback callback, Framework::CancellationToken token);
  // Lets the player drag the map again.
  void ResetCameraScenario() { _cameraSystem->CameraScenarioType = GlobalMapCameraScenarioType::None; }

  static void DeclareFields(Framework::Fields<GlobalMapSceneRoot> fields);

 private:
  ICameraPositionContext* AttachedCameraSystem() const override { return _cameraSystem; }

  Engine::Vector3 BuilderPoint(int index) const;
  Engine::Vector3 CharacterPoint() const;
  Engine::Vector3 LocationPoint(int pinIndex) const;
  Framework::Awaiter<> FlyToBuilder(int index, Callback onEnd);
  Framework::Awaiter<> FlyToLanding(int pinIndex, Callback callback, Framework::CancellationToken token);
  void CompleteCameraCutscene() { AnimateCameraCutsceneCompleteTrigger.Call(_cameraSystem->CameraScenarioType); }

  GlobalMapCameraSystem* _cameraSystem = nullptr;
  Shared::IUser* _user = nullptr;
  TopPanelUIPresenter* _topPanel = nullptr;
  int _animationCounter = 0;  // how many calls of UpdateBuilderPins haven't ended yet
};

}  // namespace Zendrik::Game
