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

// Called in each frame while the camera of a base moves to a target, such as a building. Returns true at the end.
bool MoveToPointBuilderCameraScenarioState::EvaluateTick() {
  Move.TimeForEvaluateSpeed += Engine::Time::Delta();
  const float seconds = Move.TimeForEvaluateSpeed;  // since the move has begun
  const bool isTargetDestroyed = !Move.FocusPointTransform;
  if (isTargetDestroyed) {
    Move.IsInProcess = false;  // the game doesn't wait for the camera any more
    Move.NeedMove = false;     // the move is over
    return true;
  }

  const Curve& cameraCurve = Move.CurrentCameraTranslationCurve;
  const float duration = std::max(EndTimeOf(Move.CurrentFocusPointTranslationCurve), EndTimeOf(cameraCurve));
  const bool isUnderWay = seconds < duration;

  // The game waits for the camera while IsInProcess is true: until the camera has made a certain part of its way
  // (AwaitCameraTranslationPercent, which is 1 for the whole way). The curve says which part it has made by now.
  Move.IsInProcess = isUnderWay && cameraCurve.At(seconds) < Context.AwaitCameraTranslationPercent;
  PlaceAfter(seconds);

  // The move also ends if the game has asked for a directed move meanwhile, which takes the camera to a certain place.
  const bool isOver = !isUnderWay || Move.DirectiveMove;
  if (isOver) Move.NeedMove = false;
  return isOver;
}

// Puts the camera to where it is after so many seconds of the move. The camera always looks at the focus point, which
// moves to the target.
void MoveToPointBuilderCameraScenarioState::PlaceAfter(float seconds) {
  const float focusShare = Move.CurrentFocusPointTranslationCurve.At(seconds);
  const float cameraShare = Move.CurrentCameraTranslationCurve.At(seconds);

  // The camera stops at some distance from the target. A ZoomInCoefficient of 0.7 makes this 70 % of the usual
  // distance.
  const Vector3 target = Move.FocusPointTransform->Position();
  const Vector3 endOfCamera = target + Context.CameraFromFocusPointOffset * Context.ZoomInCoefficient;
  const Vector3 focus = Between(Move.FocusPointPreviousPosition, target, focusShare);
  const Vector3 camera = Between(Move.CameraPointPreviousPosition, endOfCamera, cameraShare);
  Context.Place(focus, camera, /*looksAtFocus=*/true);
}

// Begins a directed move: the camera goes to a position that was chosen for it. SetDirectiveFocusPoint has asked for
// this.
void DirectiveMoveBuilderCameraState::Start() {
  Move.DirectiveMove = false;
  Move.IsInProcess = true;
  _timer = 0;
}

// Called in each frame of a directed move: the camera goes to a position that was chosen for it, and looks at a target.
// Returns true at the end of the move.
bool DirectiveMoveBuilderCameraState::EvaluateTick() {
  // The game may have asked for a plain move to another target meanwhile. That move then replaces this one.
  const bool isReplaced = Move.CanMoveToFocus();
  const bool isTargetDestroyed = !Move.FocusPointTransform;
  if (isReplaced || isTargetDestroyed) return true;

  _timer += Engine::Time::Delta();
  Move.TimeForEvaluateSpeed = _timer;  // the seconds since the move has begun
  const float timeShare = _timer / Context.FinalAnimationLenght;
  const float cameraShare = Move.CurrentCameraTranslationCurve.At(timeShare);
  const float focusShare = Move.CurrentFocusPointTranslationCurve.At(timeShare);

  // The game waits for the camera while IsInProcess is true. This is so for the first part of the way, usually 90 %.
  Move.IsInProcess = cameraShare < Context.CameraParameters->FinishCameraProcessFinalFocusPercent;

  // The focus point, at which the camera looks all the way, moves to the target meanwhile.
  const Vector3 focus = Between(Move.FocusPointPreviousPosition, Move.FocusPointTransform->Position(), focusShare);
  const Vector3 camera = Between(Move.CameraPointPreviousPosition, Move.CameraPointNewPosition, cameraShare);
  Context.Place(focus, camera, /*looksAtFocus=*/true);
  return _timer >= Context.FinalAnimationLenght;
}

// Called in each frame while the camera of a base flies along a curved line, the spline. The focus point, which lies
// before the camera, follows the spline. The camera goes with it, and isn't turned. Returns true at the end.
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

// Called in each frame. The camera stands still in this mode, except that a shake can move it. This call takes the
// camera along with the shake.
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
  // The last move is over. It has no target any more.
  Move.FocusPointTransform = nullptr;
  Move.TimeForEvaluateSpeed = 0;

  // The player hasn't dragged the camera yet, so it doesn't slide on either.
  _touchPosition.reset();
  _inertiaSum = 0;

  // If the camera still looks at the height of another floor of the base, ClimbToFloor takes it to the right height
  // during the first seconds of dragging. This timer counts them down.
  const bool isOnFloor = std::abs(_floorHeight() - Context.FocusPosition().Y) <= 0.01f;
  _verticalMoveTimer = isOnFloor ? 0 : Context.CameraParameters->TimeChangeFlor;
}

// Called in each frame while the player may drag the camera. The camera looks at the focus point, a place on the
// ground. A finger drags this point, and when the finger is lifted, the point slides on for a moment. Returns true,
// because the camera can change to another mode after any frame.
bool FreeMoveBuilderCameraInertiaScenarioState::EvaluateTick() {
  const BuilderSphereBounds* const circle = NearestBounds();  // the focus point can't leave this circle
  const Vector3 movement = Move.IsTouching ? Drag() : Slide(circle);
  Vector3 focus = Context.FocusPosition() + movement;
  if (circle) focus = circle->ClosestPoint(focus);

  // If the game has just asked for a move of its own, the camera stays where it is until this move begins.
  const bool hasGameTakenOver = Move.DirectiveMove;
  if (!hasGameTakenOver) MoveTo(focus);
  return true;
}

// Puts the focus point to this place, and the camera with it. The next move of the camera begins there.
void FreeMoveBuilderCameraInertiaScenarioState::MoveTo(const Vector3& focus) {
  Move.FocusPointPreviousPosition = focus;
  Move.CameraPointPreviousPosition = focus + Context.CameraFromFocusPointOffset;
  Context.SetCameraFocusImmediately(focus);
}

// The player can only drag the focus point within a circle on the ground. Returns this circle: the one whose middle is
// nearest to the focus point. Returns null if there are no circles.
const BuilderSphereBounds* FreeMoveBuilderCameraInertiaScenarioState::NearestBounds() const {
  const Vector3 focus = Context.FocusPosition();
  const auto distance = [&](const BuilderSphereBounds& bounds) { return bounds.DistanceTo(focus); };
  const auto nearest = std::ranges::min_element(_bounds, {}, distance);
  return nearest == _bounds.end() ? nullptr : &*nearest;
}

// Called in each frame while the player drags the camera. Returns by how much the focus point, at which the camera
// looks, has to move, so that the ground stays under the player's finger.
Vector3 FreeMoveBuilderCameraInertiaScenarioState::Drag() {
  const Vector2 touch = _inputService.GetTouchPosition();
  const bool isNewDrag = !_touchPosition;  // there was no finger in the last frame
  if (isNewDrag) BeginDrag(touch);         // also sets _touchPosition
  const Vector2 touchBefore = *_touchPosition;
  _touchPosition = touch;

  const std::optional<Vector3> groundBefore = GroundAt(touchBefore);
  const std::optional<Vector3> ground = GroundAt(touch);
  if (!groundBefore || !ground) return {};  // the finger is on the sky

  // The focus point moves against the finger: if the finger drags the ground to the right, the camera goes to the left.
  Vector3 movement{groundBefore->X - ground->X, 0, groundBefore->Z - ground->Z};
  _currentMovementVector = movement;  // Slide goes on in this direction
  UpdateInertia(Engine::Distance(touchBefore, touch));

  // A base has several floors. If the focus point still has the height of another one, it rises or sinks a little.
  movement.Y = ClimbToFloor(movement);
  return movement;
}

// Called when the finger has touched the screen at this place.
void FreeMoveBuilderCameraInertiaScenarioState::BeginDrag(Vector2 touch) {
  _touchPosition = touch;
  _inertiaSum = 0;      // the camera doesn't slide on from the last drag any more
  _isReverted = false;  // after this drag, the camera may bounce off the edge of its area again
}

// Called in each frame of a drag, in which the finger has moved by so many pixels. Updates the inertia, which says how
// far the camera slides on afterwards: from 0, not at all, to 1.
void FreeMoveBuilderCameraInertiaScenarioState::UpdateInertia(float pixels) {
  const CameraBuilderParametersScriptable& tuning = *Context.CameraParameters;
  const float gained = pixels * tuning.SensivityMult;
  const float lost = _inertiaSum * tuning.InertiaDump;
  _inertiaSum = std::clamp(_inertiaSum + gained - lost, 0.0f, 1.0f);
}

// Called while the player drags the focus point, at which the camera looks. If this point still has the height of
// another floor of the base, it rises or sinks to the right height meanwhile. Returns by how much it rises in this
// frame. `movement` is how far it was dragged over the ground.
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

// Returns the point on the ground that is seen at this place of the screen, or nothing if there is only sky.
std::optional<Vector3> FreeMoveBuilderCameraInertiaScenarioState::GroundAt(Vector2 screenPosition) const {
  const Engine::Ray ray = _cameraObject->Camera().ScreenPointToRay(screenPosition);
  const std::optional<float> distance = ray.DistanceToPlane({}, {0, 1, 0});
  if (!distance) return std::nullopt;
  return ray.At(*distance);
}

// After a drag, the camera slides on for a moment. Returns by how much it slides in this frame. The camera can't leave
// the circle `nearest`, and bounces off its edge.
Vector3 FreeMoveBuilderCameraInertiaScenarioState::Slide(const BuilderSphereBounds* nearest) {
  const CameraBuilderParametersScriptable& tuning = *Context.CameraParameters;
  _touchPosition.reset();  // there is no finger on the screen, so the next touch begins a new drag

  // The inertia falls from 1 to 0, and then the camera stands still.
  _inertiaSum = std::max(_inertiaSum - tuning.InertiaDump, 0.0f);
  if (_inertiaSum == 0) return {};

  // The camera goes on as it was dragged in the last frame of the drag (_currentMovementVector). BounceAtEdge may turn
  // this movement round. The movement gets smaller with the inertia, and a fast one is also braked.
  if (nearest) BounceAtEdge(*nearest);
  return _currentMovementVector * (_inertiaSum * PartLeftByBrake());
}

// Brakes the sliding camera, a fast one more than a slow one. Returns the part of the movement that is left: nearly 1
// for a very slow movement, and 0 if nothing is left of it.
float FreeMoveBuilderCameraInertiaScenarioState::PartLeftByBrake() const {
  const float speed = Engine::Length(_currentMovementVector);
  const float lostPart = Engine::Time::Delta() * Context.CameraParameters->BoundMultiplier * speed;
  return std::max(1 - lostPart, 0.0f);
}

// Turns the movement round if the sliding focus point has come to the edge of the circle. It bounces only once: Drag
// resets _isReverted when the player touches the screen again.
void FreeMoveBuilderCameraInertiaScenarioState::BounceAtEdge(const BuilderSphereBounds& circle) {
  const bool isAtEdge = circle.DistanceTo(Context.FocusPosition()) >= circle.Radius - 0.001f;
  if (!isAtEdge || _isReverted) return;
  _isReverted = true;
  _currentMovementVector = _currentMovementVector * (-0.5f * Context.CameraParameters->BoundMultiplier);
}

}  // namespace Zendrik::Game
