#include "Zendrik.Scripts/Features/Board/Camera/CameraSway.h"

#include <cmath>

#include "Engine/Application/Application.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Interface/Blur/BlurBackgroundService.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

class CameraSwayLockByBlurController final : public IStateActivatable<PathState> {
 public:
  CameraSwayLockByBlurController(PathSceneProvider& scene, BlurBackgroundService& blur) : _scene(scene), _blur(blur) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _changed = _blur.State().Changed.Listen(Framework::On<&CameraSwayLockByBlurController::OnBlurChanged>(this));
    // A window may have opened or closed while the player wasn't on the board.
    OnBlurChanged(BlurState::Undefined, _blur.State().Value());
    return Framework::ToAsync();
  }
  void StateDeactivate() override { _changed = {}; }

 private:
  void OnBlurChanged(const BlurState&, const BlurState& state) {
    if (!_scene.Root()) return;
    Shared::OrFlag& lock = _scene.Root()->CameraSwayMono->LockFlag;
    const bool isBlurred = state == BlurState::Showing || state == BlurState::Shown;
    if (isBlurred) {
      lock.AddUniqueFlag(_lockFlag);  // keeps the camera from swinging
    } else {
      lock.RemoveFlag(_lockFlag);
    }
  }

  PathSceneProvider& _scene;
  BlurBackgroundService& _blur;
  Shared::ConstFlag _lockFlag{true};
  Framework::Subscription _changed;
};

const Services<CameraSwayLockByBlurController> services;
const Engine::Register<CameraSwayMono> classes;

void CameraSwayMono::DeclareFields(Framework::Fields<CameraSwayMono> fields) {
  using Self = CameraSwayMono;
  Members<&Self::CameraSystem, &Self::ResetRotationTime, &Self::RotationSpeed, &Self::PositionSmooth,
          &Self::RotationSmooth, &Self::ResetPositionSmooth, &Self::ResetRotationSmooth, &Self::IsInvertHorizontal,
          &Self::HorizontalAngle, &Self::IsInvertVertical, &Self::VerticalAngle>()(fields);
}

void CameraSwayMono::Init(GameStateMachineModel& states, InputService& input, ScenariosService& scenarios) {
  _states = &states;
  _input = &input;
  _scenarios = &scenarios;
  _rest = {CameraSystem->SwayPosition(), CameraSystem->SwayRotation()};  // where the camera is when it doesn't swing
  // The camera swings around the point at which it looks.
  _distance = Distance(CameraSystem->CameraPosition(), CameraSystem->TargetFocusPosition());
  if (IsActiveInScene()) OnEnabled();  // the engine has called it before, when these services were missing
}

// From now on, a finger can swing the camera.
void CameraSwayMono::OnEnabled() {
  using Framework::On;
  if (!_states) return;  // Init hasn't been called yet, and will call this function again
  _stateChanged = _states->OnGameStateChange.Listen(On<&CameraSwayMono::OnGameStateChanged>(this));
  _touchStarted = _input->Finger0().Started.Listen(On<&CameraSwayMono::OnTouchStarted>(this));
  _touchCancelled = _input->Finger0().Cancelled.Listen(On<&CameraSwayMono::OnTouchCancelled>(this));
  _focusChanged = Engine::Application::Current().FocusChanged.Listen(On<&CameraSwayMono::OnFocusChanged>(this));
}

void CameraSwayMono::OnDisabled() {
  for (auto* subscription : {&_stateChanged, &_touchStarted, &_touchCancelled, &_focusChanged}) *subscription = {};
  if (_states) SnapToRest();  // otherwise Init hasn't been called yet, and the camera has never moved
}

void CameraSwayMono::Update() {
  const bool isInitialized = _stateChanged.IsSubscribed();  // before Init, _states is null
  const bool isOnBoard = isInitialized && _states->IsIn<PathState>();
  if (!isOnBoard) return;
  // The tutorial can lock everything except what it explains. LockFlag only locks the camera, for example while an
  // enemy is introduced.
  const bool isLocked = UiBlockController::Instance().IsActive() || LockFlag.Value();
  if (isLocked) return;

  // First choose where the camera should be. MoveToTarget then moves the camera there, little by little.
  if (_scenarios->NeedWait()) {  // something happens that the player should see, such as a step
    ReturnToRest();
  } else if (_isTouching) {
    FollowFinger(_input->GetMouseDelta());
  } else {
    _resetTimeLeft -= Engine::Time::Delta();
    if (_resetTimeLeft <= 0) ReturnToRest();
  }
  MoveToTarget();
}

float CameraSwayMono::TurnedByFinger(float angle, float pixels, bool isInverted, float limit) const {
  const float fromRest = std::remainder(angle, 360.0f);  // 359 degrees become -1
  const float step = pixels * RotationSpeed * Engine::Time::Delta();
  return std::clamp(fromRest + (isInverted ? -step : step), -limit, limit);
}

// Only chooses where the camera should go.
void CameraSwayMono::FollowFinger(Vector2 movement) {
  if (movement == Vector2{}) return;

  // Turn the camera further than it is turned already: up or down (X), and to the side (Y).
  const Engine::Rotation turnFromRest = _rest.Rotation.Inverse() * CameraSystem->SwayRotation();
  const Vector3 angles = turnFromRest.ToEuler();
  _target = PoseAt(TurnedByFinger(angles.X, movement.Y, IsInvertVertical, VerticalAngle),
                   TurnedByFinger(angles.Y, movement.X, IsInvertHorizontal, HorizontalAngle));
  _isReturning = false;
  _resetTimeLeft = ResetRotationTime;  // when the finger is lifted, Update waits this long before the camera returns
}

// Returns where the camera is if it is turned up or down (pitch) and to the side (yaw), around the point at which it
// looks. The position is relative to this point.
CameraSwayMono::Pose CameraSwayMono::PoseAt(float pitch, float yaw) const {
  const Engine::Rotation turn = Engine::Rotation::FromEuler({pitch, yaw, 0});
  const Vector3 ahead = _rest.Rotation.Inverse() * turn * Vector3{0, 0, 1};  // _rest.Rotation is 0 in all scenes
  return {ahead * -_distance, Engine::Rotation::Looking(ahead)};
}

// The camera becomes slower as it comes nearer to its target.
void CameraSwayMono::MoveToTarget() {
  constexpr float CloseEnough = 1e-3f;
  if (!_target) return;
  const bool hasArrived = Distance(CameraSystem->SwayPosition(), _target->Position) < CloseEnough;
  if (hasArrived) {
    CameraSystem->SetSway(_target->Position, _target->Rotation);
    _target.reset();
    return;
  }

  const float positionSpeed = _isReturning ? ResetPositionSmooth : PositionSmooth;
  const float rotationSpeed = _isReturning ? ResetRotationSmooth : RotationSmooth;

  const float positionPart = std::min(positionSpeed * Engine::Time::Delta(), 1.0f);  // of the way that is left
  const float rotationPart = std::min(rotationSpeed * Engine::Time::Delta(), 1.0f);
  CameraSystem->SetSway(Lerp(CameraSystem->SwayPosition(), _target->Position, positionPart),
                        Engine::Rotation::Slerp(CameraSystem->SwayRotation(), _target->Rotation, rotationPart));
}

void CameraSwayMono::ReturnToRest() {
  if (_isReturning) return;
  _isReturning = true;
  _target = _rest;  // MoveToTarget moves the camera there
}

// Puts the camera back to its usual place at once, when the player leaves the board.
void CameraSwayMono::SnapToRest() {
  _isTouching = false;
  // _isReturning is true until a finger moves the camera again. When the camera has come back, it has no _target.
  const bool isThereAlready = _isReturning && !_target;
  if (isThereAlready) return;
  _isReturning = true;
  _target.reset();
  if (CameraSystem) CameraSystem->SetSway(_rest.Position, _rest.Rotation);
}

void CameraSwayMono::OnTouchStarted(const Engine::InputAction&) {
  _isTouching = !UiBlockController::Instance().IsActive() && !_input->IsPointerOverUIRaycast();
}

void CameraSwayMono::OnGameStateChanged(IState*, IState& next) {
  if (!next.Is<PathState>()) SnapToRest();
}

}  // namespace Zendrik::Game
