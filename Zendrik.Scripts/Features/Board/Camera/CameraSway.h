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

// Lets the player look around a little: when a finger is dragged over the board, the camera swings around the point at
// which it looks.
class CameraSwayMono : public Engine::Component {
 public:
  Ref<CameraLandingMonoSystem> CameraSystem;
  float ResetRotationTime = 2;  // seconds after the finger is lifted until the camera goes back
  float RotationSpeed = 2;      // degrees per second for each pixel that the finger moves in a frame
  // How fast the camera follows the finger, and how fast it goes back. With a value of 10, the camera covers a fifth of
  // the remaining way in each frame of 0.02 s.
  float PositionSmooth = 10, RotationSmooth = 10;
  float ResetPositionSmooth = 40, ResetRotationSmooth = 40;
  bool IsInvertHorizontal = false, IsInvertVertical = false;
  float HorizontalAngle = 2, VerticalAngle = 2;  // the largest angles to either side, in degrees

  Shared::OrFlag LockFlag{false};

  // The three services must live at least as long as the scene.
  void Init(GameStateMachineModel& states, InputService& input, ScenariosService& scenarios);

  void OnEnabled() override;
  void OnDisabled() override;
  void Update() override;
  static void DeclareFields(Framework::Fields<CameraSwayMono> fields);

 private:
  // Where the object CameraSway is, which carries the camera.
  struct Pose {
    Vector3 Position;
    Engine::Rotation Rotation;
  };

  float TurnedByFinger(float angle, float pixels, bool isInverted, float limit) const;
  void FollowFinger(Vector2 movement);
  Pose PoseAt(float pitch, float yaw) const;
  void MoveToTarget();
  void ReturnToRest();
  void SnapToRest();
  void OnTouchStarted(const Engine::InputAction&);
  void OnTouchCancelled(const Engine::InputAction&) { _isTouching = false; }
  void OnFocusChanged(bool hasFocus) {
    if (!hasFocus) _isTouching = false;
  }
  void OnGameStateChanged(IState* previous, IState& next);

  GameStateMachineModel* _states = nullptr;
  InputService* _input = nullptr;
  ScenariosService* _scenarios = nullptr;
  Framework::Subscription _stateChanged, _touchStarted, _touchCancelled, _focusChanged;

  Pose _rest;                   // when the camera doesn't swing
  float _distance = 0;          // from the camera to the point at which it looks
  std::optional<Pose> _target;  // where the camera is going; empty when it has arrived
  bool _isReturning = true;     // whether the camera's last target was its usual place
  bool _isTouching = false;
  float _resetTimeLeft = 0;
};

}  // namespace Zendrik::Game
