#pragma once

#include "Zendrik.Scripts/World/Cameras/BuilderCamera.h"
#include "Zendrik.Scripts/World/Cameras/ScenarioStateMachine.h"

// The modes of a base's camera.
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

  // The camera is on its way somewhere.
  bool IsCurrentProcess() const override {
    using enum BuilderCameraScenarioType;
    return CurrentState().Value() != LockCamera && CurrentState().Value() != FreeMove;
  }
};

template <BuilderCameraScenarioType Mode, bool IsWaitedFor>
struct BuilderCameraState : ContextScenarioState<BuilderCameraScenarioType, CameraSystemControllerMono> {
  explicit BuilderCameraState(CameraSystemControllerMono& camera)
      : ContextScenarioState(camera), Move(camera.MovementCameraData) {}

  MovementCameraData& Move;

  BuilderCameraScenarioType Id() const override { return Mode; }
  bool NeedWait() const override { return IsWaitedFor; }
};

// Its curves run over seconds.
struct MoveToPointBuilderCameraScenarioState : BuilderCameraState<BuilderCameraScenarioType::MoveToPoint, true> {
  using BuilderCameraState::BuilderCameraState;
  bool EvaluateTick() override;
};

// To a place of its own, from where it looks at the target.
struct DirectiveMoveBuilderCameraState : BuilderCameraState<BuilderCameraScenarioType::DirectiveMove, true> {
  using BuilderCameraState::BuilderCameraState;
  void Start() override;
  bool EvaluateTick() override;

 private:
  float _timer = 0;
};

struct SplineMoveBuilderCameraScenarioState : BuilderCameraState<BuilderCameraScenarioType::SplineMove, true> {
  using BuilderCameraState::BuilderCameraState;
  void Start() override { _timer = 0; }
  bool EvaluateTick() override;

 private:
  float _timer = 0;
};

struct LockBuilderCameraScenarioState : BuilderCameraState<BuilderCameraScenarioType::LockCamera, false> {
  using BuilderCameraState::BuilderCameraState;
  void Start() override { Move.IsInProcess = false; }
  bool EvaluateTick() override { return true; }
};

// Stands still, but follows a shake.
struct AlwaysUpdateBuilderCameraScenarioState : BuilderCameraState<BuilderCameraScenarioType::AlwaysUpdate, false> {
  using BuilderCameraState::BuilderCameraState;
  void Start() override { Move.IsInProcess = false; }
  bool EvaluateTick() override;
};

// The ground stays under the finger, and slides on for a moment when that is lifted.
class FreeMoveBuilderCameraInertiaScenarioState
    : public BuilderCameraState<BuilderCameraScenarioType::FreeMove, false> {
 public:
  FreeMoveBuilderCameraInertiaScenarioState(CameraSystemControllerMono& camera, const InputService& input,
                                            CameraObject& cameraObject, std::function<float()> floorHeight,
                                            std::vector<BuilderSphereBounds> bounds);

  void Start() override;
  bool EvaluateTick() override;

 private:
  Vector3 Drag();
  Vector3 Slide(const BuilderSphereBounds* nearest);

  const InputService& _inputService;
  Ref<CameraObject> _cameraObject;
  std::function<float()> _floorHeight;
  std::vector<BuilderSphereBounds> _bounds;
  std::optional<Vector2> _touchPosition;  // while it is dragged
  Vector3 _currentMovementVector;
  float _inertiaSum = 0;
  float _verticalMoveTimer = 0;
  bool _isReverted = false;  // this throw has bounced
};

}  // namespace Zendrik::Game
