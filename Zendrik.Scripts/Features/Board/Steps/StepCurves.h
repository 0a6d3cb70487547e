#pragma once

#include "Zendrik.Scripts/Features/Board/Steps/PathAnimationParameters.h"

// A walk follows one curve from end to end, which is joined from the curves of its steps.
namespace Zendrik::Game {

struct StepAnimationCurve {
  Engine::Curve Curve;  // over the share of the time
  float TotalTime = 0;
};

class AnimationCurveBuilder {
 public:
  AnimationCurveBuilder& Add(const Engine::Curve& curve, float time);
  // Increasing, each curve begins where the one before has ended, and together they rise from 0 to 1.
  StepAnimationCurve Build(bool increasing) const;

 private:
  std::vector<StepAnimationCurve> _queue;
  float _totalTime = 0;
};

// All but that of the legs (MotionAnimation) are increasing.
StepAnimationCurve BuildStepsAnimationCurve(const StepAnimationParameters& parameters, int steps, AnimationType type,
                                            float timeMultiplier);

}  // namespace Zendrik::Game
