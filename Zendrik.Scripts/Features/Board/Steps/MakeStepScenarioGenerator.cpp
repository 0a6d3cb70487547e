#include "Zendrik.Scripts/Features/Board/Steps/MakeStepScenarioGenerator.h"

#include <optional>

#include "Engine/Animation/Animator.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Board/Actors/CharacterLookController.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathSceneRoot.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathSplineProvider.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"
#include "Zendrik.Scripts/Features/Board/Steps/StepCurves.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {

// The base of the two classes that turn the progress of a walk into a position or a rotation. The progress is 0 where
// the walk begins on its spline, and 1 where it ends.
template <class T>
class SplineLerp : public IEvaluate<T> {
 public:
  explicit SplineLerp(std::shared_ptr<const PathSplineData> spline) : _spline(std::move(spline)) {}

 protected:
  const Engine::Spline& Spline() const { return _spline->PathSpline; }
  float ShareAt(float progress) const {
    return FloatLerp(_spline->StartPosValue, _spline->LastStepValue).Evaluate(progress);
  }

 private:
  std::shared_ptr<const PathSplineData> _spline;
};

struct SplinePositionLerp : SplineLerp<Vector3> {
  using SplineLerp::SplineLerp;
  Vector3 Evaluate(float progress) override { return Spline().Position(ShareAt(progress)); }
};

class SplineRotationLerp : public SplineLerp<Engine::Rotation> {
 public:
  SplineRotationLerp(std::shared_ptr<const PathSplineData> spline, PathSceneRoot& scene)
      : SplineLerp(std::move(spline)), _scene(scene) {}

  Engine::Rotation Evaluate(float progress) override {
    return PathMovementHelper::GetViewDirectionByTangent(Spline().Tangent(ShareAt(progress)), *_scene, true);
  }

 private:
  Ref<PathSceneRoot> _scene;
};

// Turns the camera to a new direction. The turn begins from where the camera looks at its first frame, not from where
// it looks now: when a walk is planned, the camera may still be turning for the walk before.
class CameraTurn : public IEvaluate<Engine::Rotation> {
 public:
  CameraTurn(CameraLandingMonoSystem& camera, const Engine::Rotation& to) : _camera(camera), _to(to) {}

  Engine::Rotation Evaluate(float progress) override {
    if (!_from) _from = _camera->RootRotation();
    return QuaternionLerp(*_from, _to).Evaluate(progress);
  }

 private:
  Ref<CameraLandingMonoSystem> _camera;
  std::optional<Engine::Rotation> _from;
  Engine::Rotation _to;
};

// Changes one value during a whole walk, such as the character's position. Each step continues where the step before
// has stopped.
template <class T>
class WalkTrack {
 public:
  WalkTrack(StepAnimationCurve curve, std::shared_ptr<IEvaluate<T>> base)
      : _curve(std::move(curve)), _base(std::move(base)) {}

  // Returns a scenario that continues the change for this many seconds, or to the end of the walk if there is no
  // number.
  ScenarioPtr Continue(std::shared_ptr<IValueChanger<T>> changer, float seconds = -1) const {
    const float duration = _curve.TotalTime * _lerp->RemainingProgress();
    _lerp->Initialize(_curve.Curve, _base, true);
    return std::make_shared<ChangeBetweenScenario<T>>(std::move(changer), duration, _lerp, true, seconds);
  }

 private:
  StepAnimationCurve _curve;
  std::shared_ptr<IEvaluate<T>> _base;
  std::shared_ptr<CurveLerp<T>> _lerp = std::make_shared<CurveLerp<T>>();
};

}  // namespace

// The plan of a whole walk.
struct MakeStepScenarioGenerator::Walk {
  TileViewPtr LastTile;
  // The durations of all steps are multiplied by this. It stays the same during a walk: if the speed changed between
  // two steps, the character would stop before or behind its last tile.
  float TimeMultiplier;
  WalkTrack<Vector3> Position;
  WalkTrack<Engine::Rotation> Rotation;
  WalkTrack<float> Legs;
  WalkTrack<Vector3> CameraPosition;
  std::optional<WalkTrack<Engine::Rotation>> CameraRotation;
};

AwardScenario MakeStepScenarioGenerator::Generate(const StepScenarioContext& context) {
  if (std::exchange(_splines.SplineData().Value()->IsSplineUpdated, false)) _walk = Plan(context.Scene);
  const auto step = std::make_shared<ParallelScenario>();
  AddCharacterMotion(*step, context);
  step->Add<ActionScenario>([walk = _walk, &scene = context.Scene] { FollowWithCamera(*walk, scene); }, true);
  return {step, false};
}

auto MakeStepScenarioGenerator::Plan(PathSceneRoot& scene) const -> std::shared_ptr<Walk> {
  using namespace PathMovementHelper;
  using enum AnimationType;
  const std::shared_ptr<const PathSplineData> spline = _splines.SplineData().Value();
  const StepAnimationParameters& character = scene.CharacterAnimationParameters->Step;
  const PathCameraAnimationParameters& camera = *scene.CameraAnimationParameters;
  const auto curve = [&](const StepAnimationParameters& parameters, AnimationType type) {
    return BuildStepsAnimationCurve(parameters, spline->Length, type, _speed.TimeMultiplier());
  };
  const auto positions = std::make_shared<SplinePositionLerp>(spline);
  const auto walk =
      std::make_shared<Walk>(Walk{spline->LastStepTile,
                                  _speed.TimeMultiplier(),
                                  {curve(character, Motion), positions},
                                  {curve(character, Rotation), std::make_shared<SplineRotationLerp>(spline, scene)},
                                  {curve(character, MotionAnimation), std::make_shared<FloatLerp>(0, 1)},
                                  {curve(camera.Step, Motion), positions},
                                  std::nullopt});

  const Engine::Rotation to = GetCameraTargetRotation(
      _views.GetLastVisibleTile(spline->LastStepTile, camera.ViewTileOffset)->Position(),
      spline->PathSpline.Position(spline->LastStepValue),
      GetViewDirectionByTangent(spline->PathSpline.Tangent(spline->LastStepValue), scene, true) * Forward,
      camera.CameraCompensationDivider);
  if (AngleBetween(scene.CameraSystem->RootForward(), to * Forward) >= camera.MinRotationAngle) {
    walk->CameraRotation.emplace(curve(camera.Step, Rotation), std::make_shared<CameraTurn>(*scene.CameraSystem, to));
  }
  return walk;
}

void MakeStepScenarioGenerator::AddCharacterMotion(ParallelScenario& step, const StepScenarioContext& context) const {
  const Ref<UserCharacterMono> character = context.Scene.Character;
  const TileViewPtr tile = context.CurrentTile;
  const bool needStop = tile == _walk->LastTile;
  const StepAnimationParameters& steps = context.Scene.CharacterAnimationParameters->Step;
  const TransformAnimationParameters& times = character->IsMoving ? (needStop ? steps.StopStep : steps.ContinueStep)
                                                                  : (needStop ? steps.OneStep : steps.StartStep);
  const auto seconds = [&](const AnimationParameters& of) { return of.Time * _walk->TimeMultiplier; };
  Engine::Object& body = character->LandingObjectTransform();

  step.Add<ActionScenario>([character] { character->TryStartMoving(); }, true);
  step.Add(_walk->Position.Continue(std::make_shared<TransformPositionChanger>(body), seconds(times.Motion)));
  step.Add(_walk->Rotation.Continue(std::make_shared<TransformRotationChanger>(body), seconds(times.Rotation)));

  // Last, so that the turn to the next tile is not undone by the last frame of the walk.
  const auto legs = std::make_shared<SequenceScenario>();
  step.Add(legs);
  legs->Enqueue(
      _walk->Legs.Continue(std::make_shared<AnimatorFloatChanger>(character->CharacterAnimationMono().Animator, "Move"),
                           seconds(times.MotionAnimation)));
  if (_user.GetCounter("step").Amount() >= 1) {
    tile->TrySetViewState(TileView::State::Default, tile->Tile().ViewDescription);
    legs->Enqueue<ActionScenario>([tile] { tile->SetPass(false); });
  }
  if (!needStop) return;
  legs->Enqueue<ActionScenario>([this, character] {
    _audio.Play(AudioGroupType::Tiles, _audio.References.TileAudioDescription.TilePassSound);
    _look.LookNextTile();
    character->Idle();
  });
}

// The camera has a lane of its own, in which it goes on to the end of the walk whatever the steps do.
void MakeStepScenarioGenerator::FollowWithCamera(Walk& walk, PathSceneRoot& scene) {
  if (scene.CameraRootScenario) scene.CameraRootScenario->ForceDestroy();
  const auto lane = std::make_shared<ParallelScenario>();
  if (walk.CameraRotation) lane->Add(walk.CameraRotation->Continue(scene.CameraSystem->RootRotationChanger()));
  lane->Add(walk.CameraPosition.Continue(scene.CameraSystem->RootPositionChanger()));
  scene.CameraRootScenario = lane;
  lane->Start();
}

}  // namespace Zendrik::Game
