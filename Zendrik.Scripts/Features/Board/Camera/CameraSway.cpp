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

// Keeps the camera from swinging while a window with a blurred background covers the board.
class CameraSwayLockByBlurController final : public IStateActivatable<PathState> {
 public:
  CameraSwayLockByBlurController(PathSceneProvider& scene, BlurBackgroundService& blur) : _scene(scene), _blur(blur) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _changed = _blur.State().Changed.Listen(Framework::On<&CameraSwayLockByBlurController::OnBlurChanged>(this));
    // The blur may have come or gone while another state was shown.
    OnBlurChanged(BlurState::Undefined, _blur.State().Value());
    return Framework::ToAsync();
  }
  void StateDeactivate() override { _changed = {}; }

 private:
  void OnBlurChanged(const BlurState&, const BlurState& state) {
    if (!_scene.Root()) return;
    Shared::OrFlag& lock = _scene.Root()->CameraSwayMono->LockFlag;
    state == BlurState::Showing || state == BlurState::Shown ? lock.AddUniqueFlag(_lockFlag)
                                                             : lock.RemoveFlag(_lockFlag);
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
  _rest = {CameraSystem->SwayPosition(), CameraSystem->SwayRotation()};
  _distance = Distance(CameraSystem->CameraPosition(), CameraSystem->TargetFocusPosition());
  if (IsActiveInScene()) OnEnabled();
}

void CameraSwayMono::OnEnabled() {
  using Framework::On;
  if (!_states) return;
  _stateChanged = _states->OnGameStateChange.Listen(On<&CameraSwayMono::OnGameStateChanged>(this));
  _touchStarted = _input->Finger0().Started.Listen(On<&CameraSwayMono::OnTouchStarted>(this));
  _touchCancelled = _input->Finger0().Cancelled.Listen(On<&CameraSwayMono::OnTouchCancelled>(this));
  _focusChanged = Engine::Application::Current().FocusChanged.Listen(On<&CameraSwayMono::OnFocusChanged>(this));
}

void CameraSwayMono::OnDisabled() {
  for (auto* subscription : {&_stateChanged, &_touchStarted, &_touchCancelled, &_focusChanged}) *subscription = {};
  if (_states) SnapToRest();
}

void CameraSwayMono::Update() {
  if (!_stateChanged.IsSubscribed() || !_states->IsIn<PathState>()) return;
  if (UiBlockController::Instance().IsActive() || LockFlag.Value()) return;

  if (_scenarios->NeedWait()) {
    EaseToRest();
  } else if (_isTouching) {
    FollowFinger(_input->GetMouseDelta());
  } else if ((_resetTimeLeft -= Engine::Time::Delta()) <= 0) {
    EaseToRest();
  }
  Ease();
}

void CameraSwayMono::FollowFinger(Vector2 movement) {
  using Engine::Rotation;
  if (movement == Vector2{}) return;
  const Rotation fromRest = _rest.Rotation.Inverse();
  const Vector3 angles = (fromRest * CameraSystem->SwayRotation()).ToEuler();
  const auto turn = [&](float angle, float pixels, bool isInverted, float limit) {
    const float step = pixels * RotationSpeed * Engine::Time::Delta();
    return std::clamp(std::remainder(angle, 360.0f) + (isInverted ? -step : step), -limit, limit);
  };
  const float pitch = turn(angles.X, movement.Y, IsInvertVertical, VerticalAngle);
  const float yaw = turn(angles.Y, movement.X, IsInvertHorizontal, HorizontalAngle);
  const Vector3 ahead = fromRest * Rotation::FromEuler({pitch, yaw, 0}) * Vector3{0, 0, 1};
  _target = {ahead * -_distance, Rotation::Looking(ahead)};
  _isReturning = false;
  _resetTimeLeft = ResetRotationTime;
}

void CameraSwayMono::Ease() {
  constexpr float CloseEnough = 1e-3f;
  if (!_target) return;
  if (Distance(CameraSystem->SwayPosition(), _target->Position) < CloseEnough) {
    CameraSystem->SetSway(_target->Position, _target->Rotation);
    return _target.reset();
  }
  const auto share = [](float rate) { return std::min(rate * Engine::Time::Delta(), 1.0f); };
  CameraSystem->SetSway(
      Lerp(CameraSystem->SwayPosition(), _target->Position, share(_isReturning ? ResetPositionSmooth : PositionSmooth)),
      Engine::Rotation::Slerp(CameraSystem->SwayRotation(), _target->Rotation,
                              share(_isReturning ? ResetRotationSmooth : RotationSmooth)));
}

void CameraSwayMono::EaseToRest() {
  if (!std::exchange(_isReturning, true)) _target = _rest;
}

void CameraSwayMono::SnapToRest() {
  _isTouching = false;
  if (_isReturning && !_target) return;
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
