#pragma once

#include "Zendrik.Scripts/Features/Board/Steps/PathAnimationParameters.h"

// A walk over several tiles follows one animation curve. It is made by joining the curves of the single steps.
namespace Zendrik::Game {

struct StepAnimationCurve {
  Engine::Curve Curve;  // begins at time 0 and ends at time 1, however long the walk takes
  float TotalTime = 0;
};

// Joins the curves of single steps into one curve for the whole walk. In each curve that is added, the time goes from 0
// to 1.
class AnimationCurveBuilder {
 public:
  // Adds a curve that takes this many seconds.
  AnimationCurveBuilder& Add(const Engine::Curve& curve, float time);
  // Joins all added curves, one after the other. Two cases:
  // - If `increasing` is true, each added curve must rise from 0 to 1, and the result also rises from 0 to 1 as a
  //   whole. Of two curves, the first one then rises from 0 to 0.5, and the second from 0.5 to 1.
  // - If `increasing` is false, the added curves keep their values.
  StepAnimationCurve Build(bool increasing) const;

 private:
  std::vector<StepAnimationCurve> _queue;
  float _totalTime = 0;
};

// Returns the curve for a walk of this many steps. For the position and the rotation, the curve rises from 0 to 1. For
// MotionAnimation, which says how much the legs move, the curve has the values that the settings give for each step.
StepAnimationCurve BuildStepsAnimationCurve(const StepAnimationParameters& parameters, int steps, AnimationType type,
                                            float timeMultiplier);

}  // namespace Zendrik::Game
