#pragma once

#include "Engine/Geometry/Placement.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Board/Steps/StepScenarioContext.h"

namespace Zendrik::Game {

class AudioManager;
class CharacterLookController;
class IMovementSpeedProvider;
struct PathSplineData;
class PathSplineProvider;
class PathViewManager;

// Generates the scenarios in which the character walks from one tile to the next, and the camera follows. The whole
// walk of a roll is planned with its first step, and each step plays its part of this plan. So the character doesn't
// stop on every tile.
class MakeStepScenarioGenerator {
 public:
  MakeStepScenarioGenerator(Shared::IUser& user, PathViewManager& views, PathSplineProvider& splines,
                            IMovementSpeedProvider& speed, AudioManager& audio, CharacterLookController& look)
      : _user(user), _views(views), _splines(splines), _speed(speed), _audio(audio), _look(look) {}

  AwardScenario Generate(const StepScenarioContext& context);

 private:
  struct Walk;

  std::shared_ptr<Walk> PlanWalk(PathSceneRoot& scene) const;
  void PlanCameraTurn(Walk& walk, const PathSplineData& spline, PathSceneRoot& scene) const;
  Engine::Rotation CameraRotationAfterWalk(const PathSplineData& spline, const PathSceneRoot& scene) const;
  void AddCharacterMotion(ParallelScenario& step, const StepScenarioContext& context) const;
  ScenarioPtr MoveLegs(const StepScenarioContext& context, float seconds, bool needStop) const;
  static void FollowWithCamera(Walk& walk, PathSceneRoot& scene);

  Shared::IUser& _user;
  PathViewManager& _views;
  PathSplineProvider& _splines;
  IMovementSpeedProvider& _speed;
  AudioManager& _audio;
  CharacterLookController& _look;
  std::shared_ptr<Walk> _walk;  // the plan of the present walk
};

}  // namespace Zendrik::Game
