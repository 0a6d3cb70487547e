#pragma once

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Curve.h"
#include "Zendrik.Scripts/World/Scenarios/ScenarioWrappers.h"

// How the character walks and the camera follows, as content tunes it.
namespace Zendrik::Game {

enum class AnimationType { Motion, Rotation, MotionAnimation };

// The curves of motion and rotation rise from 0 to 1.
struct AnimationParameters {
  float Time = 0.4f;
  Engine::Curve Curve = Engine::Curve::Linear();

  static constexpr Framework::Members<&AnimationParameters::Time, &AnimationParameters::Curve> DeclareFields;
};

struct TransformAnimationParameters {
  AnimationParameters Motion, Rotation, MotionAnimation;

  const AnimationParameters& GetParameters(AnimationType type) const {
    return type == AnimationType::Motion ? Motion : type == AnimationType::Rotation ? Rotation : MotionAnimation;
  }

  using Self = TransformAnimationParameters;
  static constexpr Framework::Members<&Self::Motion, &Self::Rotation, &Self::MotionAnimation> DeclareFields;
};

// A walk of one tile, and the first, the middle and the last tiles of a longer one.
struct StepAnimationParameters {
  TransformAnimationParameters OneStep, StartStep, ContinueStep, StopStep;

  using Self = StepAnimationParameters;
  static constexpr Framework::Members<&Self::OneStep, &Self::StartStep, &Self::ContinueStep, &Self::StopStep>
      DeclareFields;
};

// From the measures of a simulated fight to those of the scene.
struct IAnimationParameters {
  float TimeRate = 0.02f;       // seconds for a tick
  float DistanceRate = 0.003f;  // units for one of its distance
};

struct PathCharacterAnimationParameters : Engine::DataAsset, IAnimationParameters {
  // Facing further off the path than this many degrees, the character turns only by that share of it in a frame.
  float AngleToUseViewCorrection = 6;
  float ViewCorrectionValue = 0.5f;
  StepAnimationParameters Step;

  static void DeclareFields(Framework::Fields<PathCharacterAnimationParameters> fields);
};

using CameraAnimation = ParallelScenarioWrapper;

struct EventAnimationsParameters {
  CameraAnimation StartCombat, StopCombat, ShootShake;

  using Self = EventAnimationsParameters;
  static constexpr Framework::Members<&Self::StartCombat, &Self::StopCombat, &Self::ShootShake> DeclareFields;
};

struct PathCameraAnimationParameters : Engine::DataAsset {
  float MinRotationAngle = 0;  // for less it doesn't turn
  int ViewTileOffset = 0;      // how many tiles are shown ahead of the character
  // At this angle between the character's way and the last of those tiles, the camera faces the tile.
  float CameraCompensationDivider = 90;
  StepAnimationParameters Step;
  EventAnimationsParameters Event;

  using Self = PathCameraAnimationParameters;
  static constexpr Framework::Members<&Self::MinRotationAngle, &Self::ViewTileOffset, &Self::CameraCompensationDivider,
                                      &Self::Step, &Self::Event>
      DeclareFields;
};

}  // namespace Zendrik::Game
