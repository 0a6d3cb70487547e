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
  // The walk doesn't start at the beginning of the spline, but some tiles farther on, at StartPosValue.
  float PlaceOnSpline(float progress) const {
    return FloatLerp(_spline->StartPosValue, _spline->LastStepValue).Evaluate(progress);
  }

 private:
  std::shared_ptr<const PathSplineData> _spline;
};

struct SplinePositionLerp : SplineLerp<Vector3> {
  using SplineLerp::SplineLerp;
  Vector3 Evaluate(float progress) override { return Spline().Position(PlaceOnSpline(progress)); }
};

class SplineRotationLerp : public SplineLerp<Engine::Rotation> {
 public:
  SplineRotationLerp(std::shared_ptr<const PathSplineData> spline, PathSceneRoot& scene)
      : SplineLerp(std::move(spline)), _scene(scene) {}

  Engine::Rotation Evaluate(float progress) override {
    const Vector3 tangent = Spline().Tangent(PlaceOnSpline(progress));
    return PathMovementHelper::GetViewDirectionByTangent(tangent, *_scene, /*useCorrection=*/true);
  }

 private:
  Ref<PathSceneRoot> _scene;
};

// When the turn is planned, the camera may still be turning for the walk before. So this class finds out where the
// camera looks only when the turn starts.
class CameraTurn : public IEvaluate<Engine::Rotation> {
 public:
  CameraTurn(CameraLandingMonoSystem& camera, const Engine::Rotation& to) : _camera(camera), _to(to) {}

  Engine::Rotation Evaluate(float progress) override {
    const bool isFirstFrame = !_from;
    if (isFirstFrame) _from = _camera->RootRotation();
    return QuaternionLerp(*_from, _to).Evaluate(progress);
  }

 private:
  Ref<CameraLandingMonoSystem> _camera;
  std::optional<Engine::Rotation> _from;
  Engine::Rotation _to;
};

// Changes one value during a whole walk, such as the character's position. Each step of the walk is a scenario of its
// own, and goes on where the step before has stopped.
template <class T>
class WalkTrack {
 public:
  WalkTrack(StepAnimationCurve curve, std::shared_ptr<IEvaluate<T>> values)
      : _curve(std::move(curve)), _values(std::move(values)) {}

  // Both return a scenario that gives `changer` the new value in each frame. For a position, `changer` moves the
  // character there.
  ScenarioPtr NextStep(std::shared_ptr<IValueChanger<T>> changer, float seconds) const {
    return GoOn(std::move(changer), seconds);
  }
  ScenarioPtr RestOfWalk(std::shared_ptr<IValueChanger<T>> changer) const {
    return GoOn(std::move(changer), /*stepSeconds=*/std::nullopt);
  }

 private:
  // While the character walks from tile to tile, a value changes, such as its position. Returns a scenario that goes on
  // with this where the step before has stopped: for `stepSeconds` or, without this number, to the end of the walk.
  ScenarioPtr GoOn(std::shared_ptr<IValueChanger<T>> changer, std::optional<float> stepSeconds) const {
    // `_lerp` remembers how far the walk has come, and finds in `_values` which value, such as a position, comes next.
    _lerp->Initialize(_curve.Curve, _values, /*restoreProgress=*/true);

    // The scenario moves as if to the end of the walk (restSeconds), but stops at the end of the step (playedSeconds).
    const float restSeconds = _curve.TotalTime * _lerp->RemainingProgress();
    const float playedSeconds = stepSeconds.value_or(restSeconds);
    return std::make_shared<ChangeBetweenScenario<T>>(std::move(changer), restSeconds, _lerp, /*needWait=*/true,
                                                      playedSeconds);
  }

  StepAnimationCurve _curve;              // says at each moment which part of the change is done
  std::shared_ptr<IEvaluate<T>> _values;  // returns the value when this part is done
  std::shared_ptr<CurveLerp<T>> _lerp = std::make_shared<CurveLerp<T>>();  // remembers how far the walk has come
};

const TransformAnimationParameters& AnimationsOfNextStep(const StepAnimationParameters& steps, bool isAlreadyMoving,
                                                         bool needStop) {
  if (isAlreadyMoving) return needStop ? steps.StopStep : steps.ContinueStep;
  return needStop ? steps.OneStep : steps.StartStep;
}

// The character walks over the tile, so its colours disappear.
void EnqueuePass(SequenceScenario& sequence, const TileViewPtr& tile) {
  tile->TrySetViewState(TileView::State::Default, tile->Tile().ViewDescription);  // the usual look of such a tile
  sequence.Enqueue<ActionScenario>([tile] { tile->SetPass(/*immediately=*/false); });
}

}  // namespace

struct MakeStepScenarioGenerator::Walk {
  TileViewPtr LastTile;
  // The durations of all steps are multiplied by this. It stays the same during a walk: if the speed changed between
  // two steps, the character would stop before or behind its last tile.
  float TimeMultiplier;
  WalkTrack<Vector3> Position;
  WalkTrack<Engine::Rotation> Rotation;
  WalkTrack<float> Legs;
  WalkTrack<Vector3> CameraPosition;
  std::optional<WalkTrack<Engine::Rotation>> CameraRotation;  // empty if the camera doesn't have to turn
};

AwardScenario MakeStepScenarioGenerator::Generate(const StepScenarioContext& context) {
  // `_walk` is the plan for all steps of a walk. A new one is needed if the line along which the character walks (the
  // spline) is new: at the first step, and after a choice at a fork.
  PathSplineData& spline = *_splines.SplineData().Value();
  if (spline.IsSplineUpdated) {
    spline.IsSplineUpdated = false;
    _walk = PlanWalk(context.Scene);
  }

  const auto step = std::make_shared<ParallelScenario>();
  AddCharacterMotion(*step, context);
  step->Add<ActionScenario>([walk = _walk, &scene = context.Scene] { FollowWithCamera(*walk, scene); },
                            /*needWait=*/true);
  return {.Scenario = step, .Parallel = false};  // what the tile gives is shown after the step, not beside it
}

// Called for the first step of a walk. Each step then plays its part of this plan.
auto MakeStepScenarioGenerator::PlanWalk(PathSceneRoot& scene) const -> std::shared_ptr<Walk> {
  using enum AnimationType;
  const std::shared_ptr<const PathSplineData> spline = _splines.SplineData().Value();
  const StepAnimationParameters& character = scene.CharacterAnimationParameters->Step;
  const PathCameraAnimationParameters& camera = *scene.CameraAnimationParameters;

  // Each movement is planned in two parts: a curve says how much of it is done at each moment of the walk, and
  // `positions`, for example, says where the character is then. The camera moves along the same line (the spline), so
  // it shares `positions`.
  const auto positions = std::make_shared<SplinePositionLerp>(spline);
  const auto rotations = std::make_shared<SplineRotationLerp>(spline, scene);
  const auto legs = std::make_shared<FloatLerp>(0, 1);  // from standing (0) to running (1)

  // Makes the curve of a movement. Only the curve for the legs (MotionAnimation) doesn't say how much is done, but how
  // fast they run at each moment.
  const auto curve = [&](const StepAnimationParameters& parameters, AnimationType type) {
    return BuildStepsAnimationCurve(parameters, spline->Length, type, _speed.TimeMultiplier());
  };
  const auto walk = std::make_shared<Walk>(Walk{.LastTile = spline->LastStepTile,
                                                .TimeMultiplier = _speed.TimeMultiplier(),
                                                .Position = {curve(character, Motion), positions},
                                                .Rotation = {curve(character, Rotation), rotations},
                                                .Legs = {curve(character, MotionAnimation), legs},
                                                .CameraPosition = {curve(camera.Step, Motion), positions},
                                                .CameraRotation = std::nullopt});
  PlanCameraTurn(*walk, *spline, scene);  // sets CameraRotation, but only if the path bends
  return walk;
}

void MakeStepScenarioGenerator::PlanCameraTurn(Walk& walk, const PathSplineData& spline, PathSceneRoot& scene) const {
  using namespace PathMovementHelper;
  const PathCameraAnimationParameters& camera = *scene.CameraAnimationParameters;
  const Engine::Rotation target = CameraRotationAfterWalk(spline, scene);
  const float angle = AngleBetween(scene.CameraSystem->RootForward(), target * Forward);
  if (angle >= camera.MinRotationAngle) {
    // The curve says which part of the turn is done at each moment, and CameraTurn where the camera then looks.
    walk.CameraRotation.emplace(
        BuildStepsAnimationCurve(camera.Step, spline.Length, AnimationType::Rotation, _speed.TimeMultiplier()),
        std::make_shared<CameraTurn>(*scene.CameraSystem, target));
  }
}

// Returns how the camera should be turned at the end of the walk, so that the player sees the next tiles.
Engine::Rotation MakeStepScenarioGenerator::CameraRotationAfterWalk(const PathSplineData& spline,
                                                                    const PathSceneRoot& scene) const {
  using namespace PathMovementHelper;
  const PathCameraAnimationParameters& camera = *scene.CameraAnimationParameters;

  // At the end of the walk, the character looks along the line on which it has walked (the spline). But if it has to
  // turn a lot for that, it only makes a part of the turn (useCorrection).
  const Vector3 end = spline.PathSpline.Position(spline.LastStepValue);
  const Engine::Rotation characterRotation =
      GetViewDirectionByTangent(spline.PathSpline.Tangent(spline.LastStepValue), scene, /*useCorrection=*/true);

  // From there, the camera looks towards a tile some steps ahead. If this tile lies far to the side, the camera looks
  // straight at it. If the path only bends a little, it turns just a part of the way, and so stays calm.
  const Vector3 ahead = _views.GetPointAhead(spline.LastStepTile, camera.ViewTileOffset);
  const float degreesForFullTurn = camera.CameraCompensationDivider;
  return GetCameraTargetRotation(ahead, end, characterRotation * Forward, degreesForFullTurn);
}

// Lets the character walk to the next tile.
void MakeStepScenarioGenerator::AddCharacterMotion(ParallelScenario& step, const StepScenarioContext& context) const {
  const Ref<UserCharacterMono> character = context.Scene.Character;
  const bool needStop = context.CurrentTile == _walk->LastTile;  // the walk ends with this step
  const TransformAnimationParameters& animations =
      AnimationsOfNextStep(context.Scene.CharacterAnimationParameters->Step, character->IsMoving, needStop);
  const auto seconds = [this](const AnimationParameters& animation) { return animation.Time * _walk->TimeMultiplier; };

  Engine::Object& body = character->LandingObjectTransform();
  // All of these begin together. The next step waits until the last one has ended, because they all have needWait.
  step.Add<ActionScenario>([character] { character->TryStartMoving(); }, /*needWait=*/true);
  step.Add(_walk->Position.NextStep(std::make_shared<TransformPositionChanger>(body), seconds(animations.Motion)));
  step.Add(_walk->Rotation.NextStep(std::make_shared<TransformRotationChanger>(body), seconds(animations.Rotation)));

  // In each frame, these scenarios are advanced one after the other. MoveLegs has to be the last one, because it turns
  // the character to the next tile at the end of the walk, and `_walk->Rotation` would turn it back.
  step.Add(MoveLegs(context, seconds(animations.MotionAnimation), needStop));
}

// Returns a scenario that moves the character's legs during a step, and then shows that it has arrived on the tile.
// `needStop` is true if it stands still there.
ScenarioPtr MakeStepScenarioGenerator::MoveLegs(const StepScenarioContext& context, float seconds,
                                                bool needStop) const {
  const Ref<UserCharacterMono> character = context.Scene.Character;
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue(_walk->Legs.NextStep(
      std::make_shared<AnimatorFloatChanger>(character->CharacterAnimationMono().Animator, "Move"), seconds));

  // If the roll has more steps, the character only passes this tile, so let the tile lose its colours. The last tile of
  // a roll has another animation, which StepScenarioGenerator::TileStand adds.
  const bool hasStepsLeft = _user.GetCounter("step").Amount() >= 1;
  if (hasStepsLeft) EnqueuePass(*sequence, context.CurrentTile);

  // The character may have to stop although the roll has more steps, for example at a fork.
  if (needStop) {
    sequence->Enqueue<ActionScenario>([this, character] {
      _audio.Play(AudioGroupType::Tiles, _audio.References.TileAudioDescription.TilePassSound);
      _look.LookNextTile();  // turns the character towards the next tile
      character->Idle();
    });
  }
  return sequence;
}

// The camera has a scenario of its own, so that no step has to wait for it.
void MakeStepScenarioGenerator::FollowWithCamera(Walk& walk, PathSceneRoot& scene) {
  // The new scenario goes on from where the camera is now.
  if (scene.CameraRootScenario) scene.CameraRootScenario->ForceDestroy();

  // The camera only turns if the path bends.
  const auto camera = std::make_shared<ParallelScenario>();
  if (walk.CameraRotation) camera->Add(walk.CameraRotation->RestOfWalk(scene.CameraSystem->RootRotationChanger()));
  camera->Add(walk.CameraPosition.RestOfWalk(scene.CameraSystem->RootPositionChanger()));
  scene.CameraRootScenario = camera;
  camera->Start();
}

}  // namespace Zendrik::Game
