#pragma once

#include <functional>

#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapCamera.h"
#include "Zendrik.Scripts/Session/Scenes/SceneRoot.h"

namespace Zendrik::Game {

class TopPanelUIPresenter;

// The top of "GlobalMapScene", and its cut-scenes.
class GlobalMapSceneRoot : public SceneRoot, public CameraStateMachineHolder {
 public:
  using Callback = std::function<void()>;

  Ref<GlobalMapReferencesHolderMono> Holder;
  // With the scenario type that was running.
  Tools::Trigger1<GlobalMapCameraScenarioType> AnimateCameraCutsceneCompleteTrigger;

  void Init(InputService& input, CameraObject& camera, Shared::IUser& user, TopPanelUIPresenter& topPanel);
  GlobalMapCameraSystem& CameraSystem() const { return *_cameraSystem; }
  // That of the base before the current one.
  int CurrentBuilderIndex() const;
  // Of the markers of the bases.
  bool IsAnimationPlaying() const { return _animationCounter > 0; }

  void SetCameraToCharacter();
  // Lights the markers up to the current base's.
  void RefreshCurrentBuildersPin();
  // Puts the camera on a marker, and lights those up to it. Unless immediately, it then flies on and lights the next.
  void UpdateBuilderPins(int from, bool immediately, bool addPlusOne, Callback onAnimationEnd = {});

  // From the base that was finished to the current one. The camera is kept until ResetCameraScenario.
  void ActivateBuilderCutscene(Callback builderAnimationEnd = {});
  // From the character to a location. Called off, it ends without its callback.
  void ActivateLandingCutscene(int pinIndex, Callback callback, Framework::CancellationToken token);
  void ResetCameraScenario() { _cameraSystem->CameraScenarioType = GlobalMapCameraScenarioType::None; }

  static void DeclareFields(Framework::Fields<GlobalMapSceneRoot> fields);

 private:
  ICameraPositionContext* AttachedCameraSystem() const override { return _cameraSystem; }

  Engine::Vector3 BuilderPoint(int index) const;
  Engine::Vector3 CharacterPoint() const;
  Framework::Awaiter<> FlyToBuilder(int index, Callback onEnd);
  Framework::Awaiter<> FlyToLanding(int pinIndex, Callback callback, Framework::CancellationToken token);
  void CompleteCameraCutscene() { AnimateCameraCutsceneCompleteTrigger.Call(_cameraSystem->CameraScenarioType); }

  GlobalMapCameraSystem* _cameraSystem = nullptr;
  Shared::IUser* _user = nullptr;
  TopPanelUIPresenter* _topPanel = nullptr;
  int _animationCounter = 0;
};

}  // namespace Zendrik::Game
