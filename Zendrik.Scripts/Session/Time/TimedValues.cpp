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

bool PeriodAverageValue::RemoveOld() {
  const std::int64_t oldest = Framework::ToInteger(_now.Get()) - _period;
  for (; _samples.size() > 1 && _samples.front().Ts < oldest; _samples.pop_front()) _sum -= _samples.front().Value;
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

void SmoothChangeValue::Update() {
  const double now = _now.Get();
  const double elapsed = now - _lastTs;
  if (elapsed <= _period) return;
  _lastTs = now;
  const std::int64_t step = Framework::ToInteger(elapsed / _period * static_cast<double>(_amplitude));
  _currentValue += std::max(-step, std::min(step, _targetValue - _currentValue));
}

void SmoothChangeValue::Reset(std::int64_t startValue) {
  _currentValue = _targetValue = startValue;
  _lastTs = 0;
}

}  // namespace Zendrik::Game
