#pragma once

#include "Zendrik.Scripts/Features/Board/Steps/PathAnimationParameters.h"

// A walk over several tiles follows one animation curve. It is made by joining the curves of the single steps.
namespace Zendrik::Game {

struct StepAnimationCurve {
  Engine::Curve Curve;  // begins at time 0 and ends at time 1, however long the walk takes
  float TotalTime = 0;
};

class AnimationCurveBuilder {
 public:
  // Adds the curve of the next step, which takes `time` seconds. The curve itself runs from time 0 to time 1.
  AnimationCurveBuilder& Add(const Engine::Curve& curve, float time);
  // Returns the curve for the whole walk. If `increasing` is true, it rises from 0 to 1 over all steps: with two steps,
  // from 0 to 0.5 in the first, and from 0.5 to 1 in the second. For this, the curve of each step must rise from 0 to
  // 1. If `increasing` is false, all curves keep their heights.
  StepAnimationCurve Build(bool increasing) const;

 private:
  std::vector<StepAnimationCurve> _queue;
  float _totalTime = 0;
};

// Returns the curve for a walk of this many steps. For the position and the rotation, it rises from 0 to 1, and says
// which part of the walk is done. For the legs (MotionAnimation), it says how much they move.
StepAnimationCurve BuildStepsAnimationCurve(const StepAnimationParameters& parameters, int steps, AnimationType type,
                                            float timeMultiplier);

}  // namespace Zendrik::Game
