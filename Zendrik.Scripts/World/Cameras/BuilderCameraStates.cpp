#include "Zendrik.Scripts/World/Cameras/BuilderCameraStates.h"

#include "Engine/Frames/Time.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/World/Cameras/CameraEvents.h"

namespace Zendrik::Game {
namespace {

Vector3 Between(const Vector3& from, const Vector3& to, float share) {
  return Engine::Lerp(from, to, std::clamp(share, 0.0f, 1.0f));
}

}  // namespace

bool MoveToPointBuilderCameraScenarioState::EvaluateTick() {
  const float time = Move.TimeForEvaluateSpeed += Engine::Time::Delta();
  const Curve &ofFocus = Move.CurrentFocusPointTranslationCurve, &ofCamera = Move.CurrentCameraTranslationCurve;
  const bool isUnderWay = Move.FocusPointTransform && time < std::max(EndTimeOf(ofFocus), EndTimeOf(ofCamera));
  Move.IsInProcess = isUnderWay && ofCamera.At(time) < Context.AwaitCameraTranslationPercent;
  if (Move.FocusPointTransform) {
    // From where the camera is, which after a directed move is not at its offset.
    const Vector3 target = Move.FocusPointTransform->Position();
    const Vector3 offset = Context.CameraFromFocusPointOffset * Context.ZoomInCoefficient;
    Context.Place(Between(Move.FocusPointPreviousPosition, target, ofFocus.At(time)),
                  Between(Move.CameraPointPreviousPosition, target + offset, ofCamera.At(time)), true);
  }
  if (isUnderWay && !Move.DirectiveMove) return false;
  Move.NeedMove = false;
  return true;
}

void DirectiveMoveBuilderCameraState::Start() {
  Move.DirectiveMove = false;
  Move.IsInProcess = true;
  _timer = 0;
}

bool DirectiveMoveBuilderCameraState::EvaluateTick() {
  // Another move that is asked for meanwhile takes over from here.
  if (Move.CanMoveToFocus() || !Move.FocusPointTransform) return true;
  Move.TimeForEvaluateSpeed = _timer += Engine::Time::Delta();
  const float share = _timer / Context.FinalAnimationLenght, ofCamera = Move.CurrentCameraTranslationCurve.At(share);
  Move.IsInProcess = ofCamera < Context.CameraParameters->FinishCameraProcessFinalFocusPercent;
  Context.Place(Between(Move.FocusPointPreviousPosition, Move.FocusPointTransform->Position(),
                        Move.CurrentFocusPointTranslationCurve.At(share)),
                Between(Move.CameraPointPreviousPosition, Move.CameraPointNewPosition, ofCamera), true);
  return _timer >= Context.FinalAnimationLenght;
}

bool SplineMoveBuilderCameraScenarioState::EvaluateTick() {
  if (!Move.FocusSplineContainer) return true;
  const float share = Move.SplineMoveRule.At(Move.Duration > 0 ? _timer / Move.Duration : 1);
  const Vector3 onSpline = Move.FocusSplineContainer->InWorld().Position(share);
  const Vector3 focus = Between(Move.FocusPointPreviousPosition, onSpline, share);
  Context.Place(focus, Between(Move.CameraPointPreviousPosition, focus + Context.CameraFromFocusPointOffset, share),
                false);
  if ((_timer += Engine::Time::Delta()) <= Move.Duration) return false;
  Move.FocusSplineContainer = nullptr;
  return true;
}

bool AlwaysUpdateBuilderCameraScenarioState::EvaluateTick() {
  Context.UpdateCameraPosition();
  return true;
}

FreeMoveBuilderCameraInertiaScenarioState::FreeMoveBuilderCameraInertiaScenarioState(
    CameraSystemControllerMono& camera, const InputService& input, CameraObject& cameraObject,
    std::function<float()> floorHeight, std::vector<BuilderSphereBounds> bounds)
    : BuilderCameraState(camera),
      _inputService(input),
      _cameraObject(cameraObject),
      _floorHeight(std::move(floorHeight)),
      _bounds(std::move(bounds)) {}

void FreeMoveBuilderCameraInertiaScenarioState::Start() {
  Move.FocusPointTransform = nullptr;
  Move.TimeForEvaluateSpeed = 0;
  const bool isOnFloor = std::abs(_floorHeight() - Context.FocusPosition().Y) <= 0.01f;
  _verticalMoveTimer = isOnFloor ? 0 : Context.CameraParameters->TimeChangeFlor;
  _touchPosition.reset();
  _inertiaSum = 0;
}

bool FreeMoveBuilderCameraInertiaScenarioState::EvaluateTick() {
  const Vector3 focus = Context.FocusPosition();
  const auto found = std::ranges::min_element(_bounds, {}, [&](auto& bounds) { return bounds.DistanceTo(focus); });
  const BuilderSphereBounds* const nearest = found == _bounds.end() ? nullptr : &*found;
  Vector3 target = focus + (Move.IsTouching ? Drag() : Slide(nearest));
  if (nearest) target = nearest->ClosestPoint(target);
  if (Move.DirectiveMove) return true;
  Move.FocusPointPreviousPosition = target;
  Move.CameraPointPreviousPosition = target + Context.CameraFromFocusPointOffset;
  Context.SetCameraFocusImmediately(target);
  return true;
}

Vector3 FreeMoveBuilderCameraInertiaScenarioState::Drag() {
  const CameraBuilderParametersScriptable& tuning = *Context.CameraParameters;
  const Vector2 touch = _inputService.GetTouchPosition(), before = _touchPosition.value_or(touch);
  if (!std::exchange(_touchPosition, touch)) {
    _inertiaSum = 0;
    _isReverted = false;
  }
  const auto onGround = [&](Vector2 point) {
    const Engine::Ray ray = _cameraObject->Camera().ScreenPointToRay(point);
    const std::optional<float> distance = ray.DistanceToPlane({}, {0, 1, 0});
    return distance ? std::optional(ray.At(*distance)) : std::nullopt;
  };
  const std::optional<Vector3> from = onGround(before), to = onGround(touch);
  if (!from || !to) return {};
  Vector3 move = _currentMovementVector = {from->X - to->X, 0, from->Z - to->Z};
  const float gained = Engine::Distance(before, touch) * tuning.SensivityMult;
  _inertiaSum = std::clamp(_inertiaSum + gained - _inertiaSum * tuning.InertiaDump, 0.0f, 1.0f);

  if (_verticalMoveTimer > 0 && (std::abs(move.X) > 0.1f || std::abs(move.Z) > 0.1f)) {
    const float seconds = std::min(Engine::Time::Delta(), _verticalMoveTimer);
    move.Y = (_floorHeight() - Context.FocusPosition().Y) * seconds / _verticalMoveTimer;
    _verticalMoveTimer -= seconds;
  }
  return move;
}

Vector3 FreeMoveBuilderCameraInertiaScenarioState::Slide(const BuilderSphereBounds* nearest) {
  const CameraBuilderParametersScriptable& tuning = *Context.CameraParameters;
  _touchPosition.reset();
  _inertiaSum = std::max(_inertiaSum - tuning.InertiaDump, 0.0f);
  if (_inertiaSum == 0) return {};
  const bool isAtEdge = nearest && nearest->DistanceTo(Context.FocusPosition()) >= nearest->Radius - 0.001f;
  if (isAtEdge && !std::exchange(_isReverted, true)) {
    _currentMovementVector = _currentMovementVector * (-0.5f * tuning.BoundMultiplier);
  }
  // However long a frame is, a throw does not turn round.
  const float braked = Engine::Time::Delta() * tuning.BoundMultiplier * Engine::Length(_currentMovementVector);
  return _currentMovementVector * (_inertiaSum * std::max(1 - braked, 0.0f));
}

}  // namespace Zendrik::Game
