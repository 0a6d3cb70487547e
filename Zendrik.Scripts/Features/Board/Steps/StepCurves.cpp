#include "Zendrik.Scripts/Features/Board/Steps/StepCurves.h"

namespace Zendrik::Game {

AnimationCurveBuilder& AnimationCurveBuilder::Add(const Engine::Curve& curve, float time) {
  _queue.push_back({curve, time});
  _totalTime += time;
  return *this;
}

// Joins the curves of the single steps into one for the whole walk. With `increasing`, this one rises from 0 to 1 over
// all steps: with two steps, from 0 to 0.5, and then to 1. Otherwise, it repeats the curves as they are, for example
// from 0 to 1 in each step.
StepAnimationCurve AnimationCurveBuilder::Build(bool increasing) const {
  StepAnimationCurve joined{{}, _totalTime};
  const float totalHeight = increasing ? static_cast<float>(_queue.size()) : 1;
  float startTime = 0;   // where the next curve begins, in seconds
  float startValue = 0;  // how high the next curve begins; with `increasing`, each curve before it has risen by 1
  for (const auto& [curve, time] : _queue) {
    // A curve that gets only a third of the total time becomes three times as steep. With `increasing`, two curves also
    // share the height of 1, and so become half as steep.
    const float steepness = _totalTime / time / totalHeight;
    for (const Engine::Curve::Key& key : curve.Keys) {
      joined.Curve.Keys.push_back({.Time = (startTime + key.Time * time) / _totalTime,
                                   .Value = (startValue + key.Value) / totalHeight,
                                   .In = key.In * steepness,      // how steep the curve is before this key
                                   .Out = key.Out * steepness});  // and after it
    }
    startTime += time;
    if (increasing) ++startValue;
  }
  return joined;
}

namespace {

const TransformAnimationParameters& AnimationsOfStep(const StepAnimationParameters& parameters, int index, int steps) {
  if (index == 0) return parameters.StartStep;
  const bool isLast = index == steps - 1;
  return isLast ? parameters.StopStep : parameters.ContinueStep;
}

}  // namespace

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
  // For the position and the rotation, the curve says which part of the walk is done, so it has to rise from 0 to 1
  // over all steps. For the legs, it says how much they move.
  const bool isForLegs = type == AnimationType::MotionAnimation;
  return builder.Build(/*increasing=*/!isForLegs);
}

}  // namespace Zendrik::Game
