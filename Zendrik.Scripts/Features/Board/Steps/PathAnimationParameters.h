#pragma once

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Curve.h"
#include "Zendrik.Scripts/World/Scenarios/ScenarioWrappers.h"

// Settings for how the character walks and how the camera follows.
namespace Zendrik::Game {

// What a step changes: the position, the rotation, or how much the legs move (MotionAnimation).
enum class AnimationType { Motion, Rotation, MotionAnimation };

// For a position or a rotation, the curve has to rise from 0 to 1.
struct AnimationParameters {
  float Time = 0.4f;  // in seconds
  Engine::Curve Curve = Engine::Curve::Linear();

  static constexpr Framework::Members<&AnimationParameters::Time, &AnimationParameters::Curve> DeclareFields;
};

struct TransformAnimationParameters {
  AnimationParameters Motion, Rotation, MotionAnimation;

  const AnimationParameters& GetParameters(AnimationType type) const {
    if (type == AnimationType::Motion) return Motion;
    if (type == AnimationType::Rotation) return Rotation;
    return MotionAnimation;
  }

  using Self = TransformAnimationParameters;
  static constexpr Framework::Members<&Self::Motion, &Self::Rotation, &Self::MotionAnimation> DeclareFields;
};

// The animations for each kind of step. A walk to the next tile is a OneStep. A longer walk has a StartStep, as many
// ContinueSteps as needed, and a StopStep.
struct StepAnimationParameters {
  TransformAnimationParameters OneStep, StartStep, ContinueStep, StopStep;

  using Self = StepAnimationParameters;
  static constexpr Framework::Members<&Self::OneStep, &Self::StartStep, &Self::ContinueStep, &Self::StopStep>
      DeclareFields;
};

// Converts the times and distances of a fight into those of the scene.
struct IAnimationParameters {
  float TimeRate = 0.02f;       // how many seconds a tick of the fight takes
  float DistanceRate = 0.003f;  // how long one unit of the fight's distances is in the scene
};

struct PathCharacterAnimationParameters : Engine::DataAsset, IAnimationParameters {
  // A turn by more than AngleToUseViewCorrection degrees is spread over several frames. If ViewCorrectionValue is 0.5,
  // the character makes half of the turn that is left in each frame.
  float AngleToUseViewCorrection = 6;
  float ViewCorrectionValue = 0.5f;
  StepAnimationParameters Step;

  static void DeclareFields(Framework::Fields<PathCharacterAnimationParameters> fields);
};

using CameraAnimation = ParallelScenarioWrapper;

// Short moves of the camera.
struct EventAnimationsParameters {
  CameraAnimation StartCombat, StopCombat, ShootShake;

  using Self = EventAnimationsParameters;
  static constexpr Framework::Members<&Self::StartCombat, &Self::StopCombat, &Self::ShootShake> DeclareFields;
};

struct PathCameraAnimationParameters : Engine::DataAsset {
  float MinRotationAngle = 0;  // the camera doesn't turn if it would turn by fewer degrees than this
  int ViewTileOffset = 0;      // how many tiles ahead of the character the camera should show
  // If the last visible tile lies at least this many degrees to the side, the camera looks straight at it. For smaller
  // angles, the camera turns less.
  float CameraCompensationDivider = 90;
  StepAnimationParameters Step;
  EventAnimationsParameters Event;

  using Self = PathCameraAnimationParameters;
  static constexpr Framework::Members<&Self::MinRotationAngle, &Self::ViewTileOffset, &Self::CameraCompensationDivider,
                                      &Self::Step, &Self::Event>
      DeclareFields;
};

}  // namespace Zendrik::Game
