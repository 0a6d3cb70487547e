#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

struct AnimationCurveHolder {
  std::string CurveName;
  Engine::Curve Curve;

  static constexpr Members<&AnimationCurveHolder::CurveName, &AnimationCurveHolder::Curve> DeclareFields;
};

// Curves that the animations of buildings can use, by their names.
struct BuildingAnimationCurvesHolder : DataAsset {
  std::vector<AnimationCurveHolder> AnimationCurves;

  static constexpr Members<&BuildingAnimationCurvesHolder::AnimationCurves> DeclareFields;
};

}  // namespace Zendrik::Game
