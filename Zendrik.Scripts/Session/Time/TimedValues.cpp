#include "Zendrik.Scripts/Session/Time/TimedValues.h"

#include <algorithm>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Zendrik::Game {

void PeriodAverageValue::Update() {
  _samples.push_back({Framework::ToInteger(_now.Get()), _currentValue});
  _sum += _currentValue;
}

void PeriodAverageValue::Reset() {
  _currentValue = _sum = 0;
  _samples.clear();
}

// Removes the samples that are too old, except the newest one. Returns false if there are no samples at all.
bool PeriodAverageValue::RemoveOld() {
  const std::int64_t beginOfPeriod = Framework::ToInteger(_now.Get()) - _period;
  while (_samples.size() > 1 && _samples.front().Ts < beginOfPeriod) {
    _sum -= _samples.front().Value;
    _samples.pop_front();
  }
  return !_samples.empty();
}

float PeriodAverageValue::Average() {
  return RemoveOld() ? static_cast<float>(_sum) / static_cast<float>(_samples.size()) : 0;
}

std::int64_t PeriodAverageValue::Min() {
  return RemoveOld() ? std::ranges::min(_samples, {}, &Sample::Value).Value : 0;
}

std::int64_t PeriodAverageValue::Max() {
  return RemoveOld() ? std::ranges::max(_samples, {}, &Sample::Value).Value : 0;
}

// This value follows its target slowly, so that it doesn't jump.
void SmoothChangeValue::Update() {
  const double now = _now.Get();
  const double elapsed = now - _lastTs;
  if (elapsed <= _period) return;
  _lastTs = now;

  const double periods = elapsed / _period;
  const std::int64_t largestStep = Framework::ToInteger(periods * static_cast<double>(_amplitude));
  const std::int64_t wholeWay = _targetValue - _currentValue;
  _currentValue += std::max(-largestStep, std::min(largestStep, wholeWay));
}

void SmoothChangeValue::Reset(std::int64_t startValue) {
  _currentValue = _targetValue = startValue;
  _lastTs = 0;
}

}  // namespace Zendrik::Game
