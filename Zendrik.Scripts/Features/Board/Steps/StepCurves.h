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
  // If `increasing` is true, the joined curve rises from 0 to 1 over all steps: with two steps, from 0 to 0.5 in the
  // first, and from 0.5 to 1 in the second. Otherwise, all curves keep their heights.
  StepAnimationCurve Build(bool increasing) const;

 private:
  std::vector<StepAnimationCurve> _queue;
  float _totalTime = 0;
};

StepAnimationCurve BuildStepsAnimationCurve(const StepAnimationParameters& parameters, int steps, AnimationType type,
                                            float timeMultiplier);

}  // namespace Zendrik::Game
