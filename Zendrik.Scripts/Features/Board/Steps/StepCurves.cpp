#include "Zendrik.Scripts/Features/Board/Steps/StepCurves.h"

namespace Zendrik::Game {

AnimationCurveBuilder& AnimationCurveBuilder::Add(const Engine::Curve& curve, float time) {
  _queue.push_back({curve, time});
  _totalTime += time;
  return *this;
}

// Joins the added curves into one, in which they follow each other. The joined curve goes from time 0 to 1, like each
// of the added curves. With `increasing`, it also rises from 0 to 1. Otherwise, the curves keep their values.
StepAnimationCurve AnimationCurveBuilder::Build(bool increasing) const {
  // An example with two curves, which take 1 s and 3 s, and with `increasing`: the first curve gets the times from 0 to
  // 0.25 and the values from 0 to 0.5, and the second curve gets the rest.
  const float totalHeight = increasing ? static_cast<float>(_queue.size()) : 1;  // 2 in the example

  StepAnimationCurve joined{{}, _totalTime};
  float startTime = 0;   // where the next curve begins, in seconds: at 0 and 1 in the example
  float startValue = 0;  // which value is added to the next curve: 0 and 1 in the example
  for (const auto& [curve, time] : _queue) {
    // `In` and `Out` say how steep the curve is before and after a key. In the example, the first curve becomes 4 times
    // as steep because it gets a quarter of the time, and half as steep because it gets half of the height.
    const float steepness = _totalTime / time / totalHeight;
    for (const Engine::Curve::Key& key : curve.Keys) {
      joined.Curve.Keys.push_back({.Time = (startTime + key.Time * time) / _totalTime,
                                   .Value = (startValue + key.Value) / totalHeight,
                                   .In = key.In * steepness,
                                   .Out = key.Out * steepness});
    }
    startTime += time;
    if (increasing) ++startValue;
  }
  return joined;
}

namespace {

// Returns the animations for one step of a walk that has at least two. The first step has the index 0.
const TransformAnimationParameters& AnimationsOfStep(const StepAnimationParameters& parameters, int index, int steps) {
  if (index == 0) return parameters.StartStep;
  const bool isLast = index == steps - 1;
  return isLast ? parameters.StopStep : parameters.ContinueStep;
}

}  // namespace

// A walk of several steps follows one curve, which is joined from the curves of its steps. Returns this curve for one
// of the things that change during the walk (`type`): the position, the rotation, or the movement of the legs.
StepAnimationCurve BuildStepsAnimationCurve(const StepAnimationParameters& parameters, int steps, AnimationType type,
                                            float timeMultiplier) {
  if (steps <= 1) {
    const AnimationParameters& only = parameters.OneStep.GetParameters(type);
    return {only.Curve, only.Time * timeMultiplier};
  }

  AnimationCurveBuilder builder;
  for (int i = 0; i < steps; ++i) {
    const AnimationParameters& step = AnimationsOfStep(parameters, i, steps).GetParameters(type);
    builder.Add(step.Curve, step.Time * timeMultiplier);
  }
  // The position and the rotation change from 0 to 1 during the walk. The legs just move as much as each step says.
  const bool isIncreasing = type != AnimationType::MotionAnimation;
  return builder.Build(isIncreasing);
}

}  // namespace Zendrik::Game
