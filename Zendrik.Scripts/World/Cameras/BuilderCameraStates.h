#pragma once

#include "Zendrik.Scripts/World/Cameras/BuilderCamera.h"
#include "Zendrik.Scripts/World/Cameras/ScenarioStateMachine.h"

// The modes of the camera of a base. BuilderCamera.h says how this camera moves.
namespace Zendrik::Game {

class InputService;

enum class BuilderCameraScenarioType {
  None = 0,
  MoveToPoint = 10,
  FreeMove = 20,
  LockCamera = 30,
  DirectiveMove = 40,
  AlwaysUpdate = 50,
  SplineMove = 60
};

struct BuilderCameraScenarioStateMachine : ScenarioStateMachine<BuilderCameraScenarioType, CameraSystemControllerMono> {
  using ScenarioStateMachine::ScenarioStateMachine;

  // In the player's own base, returns true while the camera moves by itself.
  bool IsCurrentProcess() const override {
    using enum BuilderCameraScenarioType;
    return CurrentState().Value() != LockCamera && CurrentState().Value() != FreeMove;
  }
};

// If `IsWaitedFor` is true, the camera can't change to another mode before its move has ended.
template <BuilderCameraScenarioType Mode, bool IsWaitedFor>
struct BuilderCameraState : ContextScenarioState<BuilderCameraScenarioType, CameraSystemControllerMono> {
  explicit BuilderCameraState(CameraSystemControllerMono& camera)
      : ContextScenarioState(camera), Move(camera.MovementCameraData) {}

  MovementCameraData& Move;

  BuilderCameraScenarioType Id() const override { return Mode; }
  bool NeedWait() const override { return IsWaitedFor; }
};

// A plain move: the focus point moves to its target, and the camera goes with it.
struct MoveToPointBuilderCameraScenarioState : BuilderCameraState<BuilderCameraScenarioType::MoveToPoint, true> {
  using BuilderCameraState::BuilderCameraState;
  bool EvaluateTick() override;

 private:
  void PlaceAfter(float seconds);
};

// A directed move: the camera moves to a position that was chosen for it, and looks at the focus point all the way.
struct DirectiveMoveBuilderCameraState : BuilderCameraState<BuilderCameraScenarioType::DirectiveMove, true> {
  using BuilderCameraState::BuilderCameraState;
  void Start() override;
  bool EvaluateTick() override;

 private:
  float _timer = 0;
};

// The focus point moves along a spline, and the camera goes with it.
struct SplineMoveBuilderCameraScenarioState : BuilderCameraState<BuilderCameraScenarioType::SplineMove, true> {
  using BuilderCameraState::BuilderCameraState;
  void Start() override { _timer = 0; }
  bool EvaluateTick() override;

 private:
  float _timer = 0;
};

// The camera stands still.
struct LockBuilderCameraScenarioState : BuilderCameraState<BuilderCameraScenarioType::LockCamera, false> {
  using BuilderCameraState::BuilderCameraState;
  void Start() override { Move.IsInProcess = false; }
  bool EvaluateTick() override { return true; }
};

// The camera stands still, except that a shake can move it.
struct AlwaysUpdateBuilderCameraScenarioState : BuilderCameraState<BuilderCameraScenarioType::AlwaysUpdate, false> {
  using BuilderCameraState::BuilderCameraState;
  void Start() override { Move.IsInProcess = false; }
  bool EvaluateTick() override;
};

// The player drags the camera: the ground follows the finger. When the finger is lifted, the camera slides on for a
// moment.
class FreeMoveBuilderCameraInertiaScenarioState
    : public BuilderCameraState<BuilderCameraScenarioType::FreeMove, false> {
 public:
  FreeMoveBuilderCameraInertiaScenarioState(CameraSystemControllerMono& camera, const InputService& input,
                                            CameraObject& cameraObject, std::function<float()> floorHeight,
                                            std::vector<BuilderSphereBounds> bounds);

  void Start() override;
  bool EvaluateTick() override;

 private:
  const BuilderSphereBounds* NearestBounds() const;
  Vector3 Drag();
  void BeginDrag(Vector2 touch);
  std::optional<Vector3> GroundAt(Vector2 screenPosition) const;
  void UpdateInertia(float pixels);
  float ClimbToFloor(const Vector3& movement);
  Vector3 Slide(const BuilderSphereBounds* circle);
  float PartLeftByBrake() const;
  void BounceAtEdge(const BuilderSphereBounds& circle);
  void MoveTo(const Vector3& focus);

  const InputService& _inputService;
  Ref<CameraObject> _cameraObject;
  std::function<float()> _floorHeight;
  std::vector<BuilderSphereBounds> _bounds;
  std::optional<Vector2> _touchPosition;  // where the finger was in the last frame; empty while there is no finger
  Vector3 _currentMovementVector;         // by how much the focus point was dragged in the last frame
  float _inertiaSum = 0;                  // how strongly the camera slides on, from 0 to 1
  float _verticalMoveTimer = 0;           // after how many more seconds of dragging the focus is at the floor's height
  bool _isReverted = false;               // true if the camera has bounced off the edge since the last drag
};

}  // namespace Zendrik::Game
