#pragma once

#include <optional>

#include "Engine/Objects/Object.h"
#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Engine {
class InputAction;
}

namespace Zendrik::Game {

class CameraLandingMonoSystem;
class GameStateMachineModel;
class InputService;
class IState;
class ScenariosService;

// A finger that is dragged over the board swings the camera a little around what it looks at. At rest the rig's sway
// joint lies straight behind that point, unturned.
class CameraSwayMono : public Engine::Component {
 public:
  Ref<CameraLandingMonoSystem> CameraSystem;
  float ResetRotationTime = 2;  // from the finger's lifting until the camera goes back
  float RotationSpeed = 2;      // degrees for a pixel and a second
  float PositionSmooth = 10, RotationSmooth = 10;
  float ResetPositionSmooth = 40, ResetRotationSmooth = 40;
  bool IsInvertHorizontal = false, IsInvertVertical = false;
  float HorizontalAngle = 2, VerticalAngle = 2;  // to either side

  // While it is up, the sway stands still.
  Shared::OrFlag LockFlag{false};

  // They outlive the scene's being shown.
  void Init(GameStateMachineModel& states, InputService& input, ScenariosService& scenarios);

  void OnEnabled() override;
  void OnDisabled() override;
  void Update() override;
  static void DeclareFields(Framework::Fields<CameraSwayMono> fields);

 private:
  struct Pose {
    Vector3 Position;
    Engine::Rotation Rotation;
  };

  void Ease();
  void EaseToRest();
  void SnapToRest();
  void FollowFinger(Vector2 movement);
  void OnTouchStarted(const Engine::InputAction&);
  void OnTouchCancelled(const Engine::InputAction&) { _isTouching = false; }
  void OnFocusChanged(bool hasFocus) { _isTouching &= hasFocus; }
  void OnGameStateChanged(IState* previous, IState& next);

  GameStateMachineModel* _states = nullptr;
  InputService* _input = nullptr;
  ScenariosService* _scenarios = nullptr;
  Framework::Subscription _stateChanged, _touchStarted, _touchCancelled, _focusChanged;

  Pose _rest;
  float _distance = 0;          // from the camera to what it looks at
  std::optional<Pose> _target;  // none once it is reached
  bool _isReturning = true;
  bool _isTouching = false;
  float _resetTimeLeft = 0;
};

}  // namespace Zendrik::Game
