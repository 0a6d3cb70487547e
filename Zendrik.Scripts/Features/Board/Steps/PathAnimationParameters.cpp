#include "Zendrik.Scripts/Features/Board/Steps/PathAnimationParameters.h"

namespace Zendrik::Game {
namespace {
const Engine::Register<PathCharacterAnimationParameters, PathCameraAnimationParameters> classes;
}  // namespace

void PathCharacterAnimationParameters::DeclareFields(Framework::Fields<PathCharacterAnimationParameters> fields) {
  using Self = PathCharacterAnimationParameters;
  // TimeRate and DistanceRate are members of the base class, so their pointers have to be converted.
  fields("TimeRate", static_cast<float Self::*>(&Self::TimeRate));
  fields("DistanceRate", static_cast<float Self::*>(&Self::DistanceRate));
  fields("AngleToUseViewCorrection", &Self::AngleToUseViewCorrection);
  fields("ViewCorrectionValue", &Self::ViewCorrectionValue);
  fields("Step", &Self::Step);
}

}  // namespace Zendrik::Game
