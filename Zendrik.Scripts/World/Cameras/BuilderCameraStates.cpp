#include "Zendrik.Scripts/World/Cameras/BuilderCameraStates.h"

#include "Engine/Frames/Time.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/World/Cameras/CameraEvents.h"

namespace Zendrik::Game {
namespace {

Vector3 Between(const Vector3& from, const Vector3& to, float share) {  // 0.5 gives the middle
  return Engine::Lerp(from, to, std::clamp(share, 0.0f, 1.0f));
}

}  // namespace

// Called in each frame of a plain move to a target, such as a building. Returns true when it is over. NeedMove asks for
// such a move, so it is false then. The game waits for the camera as long as IsInProcess is true.
bool MoveToPointBuilderCameraScenarioState::EvaluateTick() {
  Move.TimeForEvaluateSpeed += Engine::Time::Delta();
  const float seconds = Move.TimeForEvaluateSpeed;  // since the move has begun
  const bool isTargetDestroyed = !Move.FocusPointTransform;
  if (isTargetDestroyed) {
    Move.IsInProcess = false;
    Move.NeedMove = false;
    return true;
  }

  const Curve& cameraCurve = Move.CurrentCameraTranslationCurve;
  const float duration = std::max(EndTimeOf(Move.CurrentFocusPointTranslationCurve), EndTimeOf(cameraCurve));
  const bool isUnderWay = seconds < duration;

  // The game waits only for the first part of the way (AwaitCameraTranslationPercent).
  Move.IsInProcess = isUnderWay && cameraCurve.At(seconds) < Context.AwaitCameraTranslationPercent;
  PlaceAfter(seconds);

  // If DirectiveMove is true, the game has asked for a directed move meanwhile. This one ends, and
  // DirectiveMoveBuilderCameraState begins that one.
  const bool isOver = !isUnderWay || Move.DirectiveMove;
  if (isOver) Move.NeedMove = false;
  return isOver;
}

// The camera always looks at the focus point, which moves to the target.
void MoveToPointBuilderCameraScenarioState::PlaceAfter(float seconds) {
  const float focusShare = Move.CurrentFocusPointTranslationCurve.At(seconds);
  const float cameraShare = Move.CurrentCameraTranslationCurve.At(seconds);

  // A ZoomInCoefficient of 0.7 takes the camera to 70 % of its usual distance from the target.
  const Vector3 target = Move.FocusPointTransform->Position();
  const Vector3 endOfCamera = target + Context.CameraFromFocusPointOffset * Context.ZoomInCoefficient;
  const Vector3 focus = Between(Move.FocusPointPreviousPosition, target, focusShare);
  const Vector3 camera = Between(Move.CameraPointPreviousPosition, endOfCamera, cameraShare);
  Context.Place(focus, camera, /*looksAtFocus=*/true);
}

// SetDirectiveFocusPoint has asked for this move.
void DirectiveMoveBuilderCameraState::Start() {
  Move.DirectiveMove = false;
  Move.IsInProcess = true;
  _timer = 0;
}

// Called in each frame of a directed move: the camera goes to a position that was chosen for it, and looks at a target.
bool DirectiveMoveBuilderCameraState::EvaluateTick() {
  // The game may have asked for a plain move to another target meanwhile.
  const bool isReplaced = Move.CanMoveToFocus();
  const bool isTargetDestroyed = !Move.FocusPointTransform;
  if (isReplaced || isTargetDestroyed) return true;

  _timer += Engine::Time::Delta();
  Move.TimeForEvaluateSpeed = _timer;  // the seconds since the move has begun
  const float timeShare = _timer / Context.FinalAnimationLenght;
  const float cameraShare = Move.CurrentCameraTranslationCurve.At(timeShare);
  const float focusShare = Move.CurrentFocusPointTranslationCurve.At(timeShare);

  // The game waits for the camera on the first part of the way, usually 90 %.
  Move.IsInProcess = cameraShare < Context.CameraParameters->FinishCameraProcessFinalFocusPercent;

  const Vector3 focus = Between(Move.FocusPointPreviousPosition, Move.FocusPointTransform->Position(), focusShare);
  const Vector3 camera = Between(Move.CameraPointPreviousPosition, Move.CameraPointNewPosition, cameraShare);
  Context.Place(focus, camera, /*looksAtFocus=*/true);
  return _timer >= Context.FinalAnimationLenght;
}

// The focus point, which lies before the camera, follows a curved line, the spline, and the camera goes with it.
bool SplineMoveBuilderCameraScenarioState::EvaluateTick() {
  if (!Move.FocusSplineContainer) return true;
  const float timeShare = Move.Duration > 0 ? _timer / Move.Duration : 1;
  const float share = Move.SplineMoveRule.At(timeShare);

  // The focus point and the camera may have been beside the spline when the move began. So they don't jump to the
  // spline, but come closer to it on the way.
  const Vector3 onSpline = Move.FocusSplineContainer->InWorld().Position(share);
  const Vector3 focus = Between(Move.FocusPointPreviousPosition, onSpline, share);
  const Vector3 usualPlace = focus + Context.CameraFromFocusPointOffset;
  const Vector3 camera = Between(Move.CameraPointPreviousPosition, usualPlace, share);
  Context.Place(focus, camera, /*looksAtFocus=*/false);

  _timer += Engine::Time::Delta();
  const bool isUnderWay = _timer <= Move.Duration;
  if (!isUnderWay) Move.FocusSplineContainer = nullptr;  // tells the game that the move is over
  return !isUnderWay;
}

// UpdateCameraPosition takes the camera along when it is shaken.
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

// From now on, the player can drag the camera of the base with a finger.
void FreeMoveBuilderCameraInertiaScenarioState::Start() {
  Move.FocusPointTransform = nullptr;  // the last move is over
  Move.TimeForEvaluateSpeed = 0;

  _touchPosition.reset();
  _inertiaSum = 0;  // the camera doesn't slide on from an earlier drag

  // If the camera still looks at the height of another floor, ClimbToFloor takes it to the right height during the
  // first seconds of dragging.
  const bool isOnFloor = std::abs(_floorHeight() - Context.FocusPosition().Y) <= 0.01f;
  _verticalMoveTimer = isOnFloor ? 0 : Context.CameraParameters->TimeChangeFlor;
}

// A finger drags the focus point, the place on the ground at which the camera looks. When the finger is lifted, the
// point slides on for a moment.
bool FreeMoveBuilderCameraInertiaScenarioState::EvaluateTick() {
  const BuilderSphereBounds* const circle = NearestBounds();  // the focus point can't leave this circle
  const Vector3 movement = Move.IsTouching ? Drag() : Slide(circle);
  Vector3 focus = Context.FocusPosition() + movement;
  if (circle) focus = circle->ClosestPoint(focus);

  // If the game has just asked for a move of its own, the camera stays where it is until this move begins.
  const bool hasGameTakenOver = Move.DirectiveMove;
  if (!hasGameTakenOver) MoveTo(focus);
  return true;  // the camera can change to another mode after any frame
}

// The next move of the camera begins at this place.
void FreeMoveBuilderCameraInertiaScenarioState::MoveTo(const Vector3& focus) {
  Move.FocusPointPreviousPosition = focus;
  Move.CameraPointPreviousPosition = focus + Context.CameraFromFocusPointOffset;
  Context.SetCameraFocusImmediately(focus);
}

// The player can only drag the focus point within a circle on the ground.
const BuilderSphereBounds* FreeMoveBuilderCameraInertiaScenarioState::NearestBounds() const {
  const Vector3 focus = Context.FocusPosition();
  const auto distance = [&](const BuilderSphereBounds& bounds) { return bounds.DistanceTo(focus); };
  const auto nearest = std::ranges::min_element(_bounds, {}, distance);
  return nearest == _bounds.end() ? nullptr : &*nearest;
}

// Returns by how much the focus point, at which the camera looks, has to move, so that the ground stays under the
// player's finger.
Vector3 FreeMoveBuilderCameraInertiaScenarioState::Drag() {
  const Vector2 touch = _inputService.GetTouchPosition();
  const bool isNewDrag = !_touchPosition;  // there was no finger in the last frame
  if (isNewDrag) BeginDrag(touch);         // also sets _touchPosition
  const Vector2 touchBefore = *_touchPosition;
  _touchPosition = touch;

  const std::optional<Vector3> groundBefore = GroundAt(touchBefore);
  const std::optional<Vector3> ground = GroundAt(touch);
  if (!groundBefore || !ground) return {};  // the finger is on the sky

  // If the finger drags the ground to the right, the camera goes to the left.
  Vector3 movement{groundBefore->X - ground->X, 0, groundBefore->Z - ground->Z};
  _currentMovementVector = movement;  // Slide goes on in this direction
  UpdateInertia(Engine::Distance(touchBefore, touch));

  // If the focus point still has the height of another floor, it rises or sinks a little.
  movement.Y = ClimbToFloor(movement);
  return movement;
}

void FreeMoveBuilderCameraInertiaScenarioState::BeginDrag(Vector2 touch) {
  _touchPosition = touch;
  _inertiaSum = 0;      // the camera doesn't slide on from the last drag any more
  _isReverted = false;  // after this drag, the camera may bounce off the edge of its area again
}

// The inertia says how far the camera slides on after the drag, from 0 to 1.
void FreeMoveBuilderCameraInertiaScenarioState::UpdateInertia(float pixels) {
  const CameraBuilderParametersScriptable& tuning = *Context.CameraParameters;
  const float gained = pixels * tuning.SensivityMult;
  const float lost = _inertiaSum * tuning.InertiaDump;
  _inertiaSum = std::clamp(_inertiaSum + gained - lost, 0.0f, 1.0f);
}

// If the focus point, at which the camera looks, still has the height of another floor, it rises or sinks during the
// drag. Returns by how much it rises in this frame.
float FreeMoveBuilderCameraInertiaScenarioState::ClimbToFloor(const Vector3& movement) {
  // _verticalMoveTimer says for how many more seconds the player has to drag the camera until the focus point is at the
  // height of the floor.
  const bool hasRightHeight = _verticalMoveTimer <= 0;
  const bool isDragged = std::abs(movement.X) > 0.1f || std::abs(movement.Z) > 0.1f;
  if (hasRightHeight || !isDragged) return 0;

  // If 0.3 seconds are left, and the frame lasts 0.1 seconds, the point rises by a third of the missing height.
  const float seconds = std::min(Engine::Time::Delta(), _verticalMoveTimer);
  const float missingHeight = _floorHeight() - Context.FocusPosition().Y;
  const float rise = missingHeight * seconds / _verticalMoveTimer;
  _verticalMoveTimer -= seconds;
  return rise;
}

// Returns nothing if there is only sky.
std::optional<Vector3> FreeMoveBuilderCameraInertiaScenarioState::GroundAt(Vector2 screenPosition) const {
  const Engine::Ray ray = _cameraObject->Camera().ScreenPointToRay(screenPosition);
  const std::optional<float> distance = ray.DistanceToPlane({}, {0, 1, 0});
  if (!distance) return std::nullopt;
  return ray.At(*distance);
}

// After a drag, the camera slides on for a moment. Returns by how much it slides in this frame. `circle` is the part of
// the ground over which the camera may move. If it is null, the camera can slide anywhere.
Vector3 FreeMoveBuilderCameraInertiaScenarioState::Slide(const BuilderSphereBounds* circle) {
  const CameraBuilderParametersScriptable& tuning = *Context.CameraParameters;
  _touchPosition.reset();  // there is no finger on the screen, so the next touch begins a new drag

  // How strongly the camera slides, from 0 to 1. The movements of the finger have added up to it, and now it fades.
  _inertiaSum = std::max(_inertiaSum - tuning.InertiaDump, 0.0f);
  if (_inertiaSum == 0) return {};

  // The camera goes on as it was dragged in the last frame of the drag (_currentMovementVector). BounceAtEdge may turn
  // this movement round.
  if (circle) BounceAtEdge(*circle);
  return _currentMovementVector * (_inertiaSum * PartLeftByBrake());  // a fast slide is braked more than a slow one
}

// Brakes the sliding camera, a fast one more than a slow one.
float FreeMoveBuilderCameraInertiaScenarioState::PartLeftByBrake() const {
  const float speed = Engine::Length(_currentMovementVector);
  const float lostPart = Engine::Time::Delta() * Context.CameraParameters->BoundMultiplier * speed;
  return std::max(1 - lostPart, 0.0f);
}

// The sliding focus point bounces only once: Drag resets _isReverted when the player touches the screen again.
void FreeMoveBuilderCameraInertiaScenarioState::BounceAtEdge(const BuilderSphereBounds& circle) {
  const bool isAtEdge = circle.DistanceTo(Context.FocusPosition()) >= circle.Radius - 0.001f;
  if (!isAtEdge || _isReverted) return;
  _isReverted = true;
  _currentMovementVector = _currentMovementVector * (-0.5f * Context.CameraParameters->BoundMultiplier);
}

}  // namespace Zendrik::Game
