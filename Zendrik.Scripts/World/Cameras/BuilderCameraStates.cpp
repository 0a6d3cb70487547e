#include "Zendrik.Scripts/World/Cameras/BuilderCameraStates.h"

#include "Engine/Frames/Time.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/World/Cameras/CameraEvents.h"

namespace Zendrik::Game {
namespace {

// Returns the point that is reached after a part of the way: 0.5 gives the middle.
Vector3 Between(const Vector3& from, const Vector3& to, float share) {
  return Engine::Lerp(from, to, std::clamp(share, 0.0f, 1.0f));
}

}  // namespace

// Called in each frame of a plain move. Moves the focus point towards its target, and the camera towards its usual
// place near the target. Returns true at the end.
bool MoveToPointBuilderCameraScenarioState::EvaluateTick() {
  Move.TimeForEvaluateSpeed += Engine::Time::Delta();
  const float seconds = Move.TimeForEvaluateSpeed;
  const Curve& focusCurve = Move.CurrentFocusPointTranslationCurve;
  const Curve& cameraCurve = Move.CurrentCameraTranslationCurve;
  const float duration = std::max(EndTimeOf(focusCurve), EndTimeOf(cameraCurve));
  const bool isUnderWay = Move.FocusPointTransform && seconds < duration;

  // While IsInProcess is true, the game waits for the camera. It doesn't wait for the last bit of the way.
  Move.IsInProcess = isUnderWay && cameraCurve.At(seconds) < Context.AwaitCameraTranslationPercent;

  if (Move.FocusPointTransform) {
    const Vector3 target = Move.FocusPointTransform->Position();
    const Vector3 cameraTarget = target + Context.CameraFromFocusPointOffset * Context.ZoomInCoefficient;
    const Vector3 focus = Between(Move.FocusPointPreviousPosition, target, focusCurve.At(seconds));
    const Vector3 camera = Between(Move.CameraPointPreviousPosition, cameraTarget, cameraCurve.At(seconds));
    Context.Place(focus, camera, /*looksAtFocus=*/true);
  }

  // In a directed move, the camera gets a position of its own. If such a move is asked for in the meantime, it doesn't
  // wait for the end of this one.
  if (isUnderWay && !Move.DirectiveMove) return false;
  Move.NeedMove = false;
  return true;
}

// Begins the directed move that SetDirectiveFocusPoint has asked for.
void DirectiveMoveBuilderCameraState::Start() {
  Move.DirectiveMove = false;
  Move.IsInProcess = true;
  _timer = 0;
}

// Called in each frame of a directed move. Moves the camera towards the position that was chosen for it, and the focus
// point towards the target. Returns true at the end.
bool DirectiveMoveBuilderCameraState::EvaluateTick() {
  // In a plain move, the camera just goes along with the focus point. If such a move was asked for in the meantime,
  // this one ends early, and the plain move begins where the camera is now. This move also ends if its target was
  // destroyed.
  if (Move.CanMoveToFocus() || !Move.FocusPointTransform) return true;

  _timer += Engine::Time::Delta();
  Move.TimeForEvaluateSpeed = _timer;
  const float timeShare = _timer / Context.FinalAnimationLenght;
  const float cameraShare = Move.CurrentCameraTranslationCurve.At(timeShare);
  const float focusShare = Move.CurrentFocusPointTranslationCurve.At(timeShare);

  // While IsInProcess is true, the game waits for the camera. It doesn't wait for the last bit of the way.
  Move.IsInProcess = cameraShare < Context.CameraParameters->FinishCameraProcessFinalFocusPercent;

  const Vector3 focus = Between(Move.FocusPointPreviousPosition, Move.FocusPointTransform->Position(), focusShare);
  const Vector3 camera = Between(Move.CameraPointPreviousPosition, Move.CameraPointNewPosition, cameraShare);
  Context.Place(focus, camera, /*looksAtFocus=*/true);
  return _timer >= Context.FinalAnimationLenght;
}

// Called in each frame. Moves the focus point along the spline, and the camera with it. Returns true at the end.
bool SplineMoveBuilderCameraScenarioState::EvaluateTick() {
  if (!Move.FocusSplineContainer) return true;
  const float timeShare = Move.Duration > 0 ? _timer / Move.Duration : 1;
  const float share = Move.SplineMoveRule.At(timeShare);

  // The move begins where the focus point and the camera are now, which may be beside the spline. So both come closer
  // to the spline on the way.
  const Vector3 onSpline = Move.FocusSplineContainer->InWorld().Position(share);
  const Vector3 focus = Between(Move.FocusPointPreviousPosition, onSpline, share);
  const Vector3 usualPlace = focus + Context.CameraFromFocusPointOffset;
  const Vector3 camera = Between(Move.CameraPointPreviousPosition, usualPlace, share);
  Context.Place(focus, camera, /*looksAtFocus=*/false);

  _timer += Engine::Time::Delta();
  if (_timer <= Move.Duration) return false;
  Move.FocusSplineContainer = nullptr;
  return true;
}

// Called in each frame. The camera stands still, but may shake, so the game's camera has to follow it.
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

// Called when the player begins to move the camera. The camera then has no target, and doesn't slide yet.
void FreeMoveBuilderCameraInertiaScenarioState::Start() {
  Move.FocusPointTransform = nullptr;
  Move.TimeForEvaluateSpeed = 0;

  // The focus point may still be at the height of another floor. In this case, it reaches the height of its own floor
  // while the player drags.
  const bool isOnFloor = std::abs(_floorHeight() - Context.FocusPosition().Y) <= 0.01f;
  _verticalMoveTimer = isOnFloor ? 0 : Context.CameraParameters->TimeChangeFlor;
  _touchPosition.reset();
  _inertiaSum = 0;
}

// Called in each frame. Moves the focus point, and the camera with it. While the player's finger touches the screen, it
// drags the focus point. Afterwards, the focus point slides on for a moment. The focus point can't leave the nearest of
// the circles in `_bounds`.
//
// Always returns true, because the camera may end this mode and begin another one after any frame.
bool FreeMoveBuilderCameraInertiaScenarioState::EvaluateTick() {
  const Vector3 focus = Context.FocusPosition();
  const auto found = std::ranges::min_element(_bounds, {}, [&](auto& bounds) { return bounds.DistanceTo(focus); });
  const BuilderSphereBounds* const nearest = found == _bounds.end() ? nullptr : &*found;

  const Vector3 movement = Move.IsTouching ? Drag() : Slide(nearest);
  Vector3 target = focus + movement;
  if (nearest) target = nearest->ClosestPoint(target);

  // If a directed move was asked for, in which the camera gets a position of its own, it begins from where the camera
  // is now.
  if (Move.DirectiveMove) return true;

  // If a plain move was asked for, in which the camera just goes along with the focus point, it begins from the new
  // position.
  Move.FocusPointPreviousPosition = target;
  Move.CameraPointPreviousPosition = target + Context.CameraFromFocusPointOffset;
  Context.SetCameraFocusImmediately(target);
  return true;
}

// Returns by how much the focus point has to move, so that the ground stays under the player's finger. The focus point
// is the place on the ground at which the camera looks. _touchPosition is where the finger was in the last frame, and
// is empty when a new drag begins.
Vector3 FreeMoveBuilderCameraInertiaScenarioState::Drag() {
  const CameraBuilderParametersScriptable& tuning = *Context.CameraParameters;
  const bool isNewDrag = !_touchPosition;
  const Vector2 touch = _inputService.GetTouchPosition();
  const Vector2 touchBefore = _touchPosition.value_or(touch);
  _touchPosition = touch;
  if (isNewDrag) {
    _inertiaSum = 0;
    _isReverted = false;
  }

  const std::optional<Vector3> groundBefore = GroundAt(touchBefore);
  const std::optional<Vector3> ground = GroundAt(touch);
  if (!groundBefore || !ground) return {};  // the finger is on the sky

  // The focus point moves against the finger: if the finger drags the ground to the right, the camera goes to the left.
  Vector3 movement{groundBefore->X - ground->X, 0, groundBefore->Z - ground->Z};
  _currentMovementVector = movement;

  // After the drag, the camera slides on by its inertia (_inertiaSum): not at all for 0, and farthest for 1. A fast
  // finger gives more inertia than is lost in a frame, a slow one less.
  const float gained = Engine::Distance(touchBefore, touch) * tuning.SensivityMult;
  const float lost = _inertiaSum * tuning.InertiaDump;
  _inertiaSum = std::clamp(_inertiaSum + gained - lost, 0.0f, 1.0f);

  // If the focus point isn't at the height of its floor yet, its height changes a little in each frame in which the
  // player visibly moves it.
  const bool isVisible = std::abs(movement.X) > 0.1f || std::abs(movement.Z) > 0.1f;
  if (_verticalMoveTimer > 0 && isVisible) {
    const float seconds = std::min(Engine::Time::Delta(), _verticalMoveTimer);
    const float missingHeight = _floorHeight() - Context.FocusPosition().Y;
    movement.Y = missingHeight * seconds / _verticalMoveTimer;
    _verticalMoveTimer -= seconds;
  }
  return movement;
}

// Returns the point on the ground that is seen at this place of the screen, or nothing if there is only sky.
std::optional<Vector3> FreeMoveBuilderCameraInertiaScenarioState::GroundAt(Vector2 screenPosition) const {
  const Engine::Ray ray = _cameraObject->Camera().ScreenPointToRay(screenPosition);
  const std::optional<float> distance = ray.DistanceToPlane({}, {0, 1, 0});
  if (!distance) return std::nullopt;
  return ray.At(*distance);
}

// Returns by how much the focus point slides on in this frame, after the finger was lifted. The inertia (`_inertiaSum`)
// gets less in each frame, until the focus point stands still. `nearest` is the circle that the focus point can't
// leave.
Vector3 FreeMoveBuilderCameraInertiaScenarioState::Slide(const BuilderSphereBounds* nearest) {
  const CameraBuilderParametersScriptable& tuning = *Context.CameraParameters;
  _touchPosition.reset();
  _inertiaSum = std::max(_inertiaSum - tuning.InertiaDump, 0.0f);
  if (_inertiaSum == 0) return {};

  // _currentMovementVector is by how much the focus point moved in the last frame of the drag. At the edge, it is
  // turned round, so that the focus point bounces back once.
  const bool isAtEdge = nearest && nearest->DistanceTo(Context.FocusPosition()) >= nearest->Radius - 0.001f;
  if (isAtEdge && !_isReverted) {
    _isReverted = true;
    _currentMovementVector = _currentMovementVector * (-0.5f * tuning.BoundMultiplier);
  }

  // The faster the focus point moves, the more it is braked. In a long frame, `braked` may be more than 1. The focus
  // point then stops, and doesn't move backwards.
  const float braked = Engine::Time::Delta() * tuning.BoundMultiplier * Engine::Length(_currentMovementVector);
  return _currentMovementVector * (_inertiaSum * std::max(1 - braked, 0.0f));
}

}  // namespace Zendrik::Game
