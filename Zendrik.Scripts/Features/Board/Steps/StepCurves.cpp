#include "Zendrik.Scripts/Features/Board/Steps/StepCurves.h"

namespace Zendrik::Game {

AnimationCurveBuilder& AnimationCurveBuilder::Add(const Engine::Curve& curve, float time) {
  _queue.push_back({curve, time});
  _totalTime += time;
  return *this;
}

StepAnimationCurve AnimationCurveBuilder::Build(bool increasing) const {
  const float height = increasing ? static_cast<float>(_queue.size()) : 1;
  StepAnimationCurve joined{{}, _totalTime};
  float startTime = 0, startValue = 0;
  for (const auto& [curve, time] : _queue) {
    const float slope = _totalTime / time / height;
    for (const Engine::Curve::Key& key : curve.Keys) {
      joined.Curve.Keys.push_back({(startTime + key.Time * time) / _totalTime, (startValue + key.Value) / height,
                                   key.In * slope, key.Out * slope});
    }
    startTime += time;
    if (increasing) ++startValue;
  }
  return joined;
}

StepAnimationCurve BuildStepsAnimationCurve(const StepAnimationParameters& parameters, int steps, AnimationType type,
                                            float timeMultiplier) {
  if (steps <= 1) {
    const AnimationParameters& only = parameters.OneStep.GetParameters(type);
    return {only.Curve, only.Time * timeMultiplier};
  }
  AnimationCurveBuilder builder;
  for (int i = 0; i < steps; ++i) {
    const auto& step = i == 0 ? parameters.StartStep : i == steps - 1 ? parameters.StopStep : parameters.ContinueStep;
    builder.Add(step.GetParameters(type).Curve, step.GetParameters(type).Time * timeMultiplier);
  }
  return builder.Build(type != AnimationType::MotionAnimation);
}

}  // namespace Zendrik::Game
