#pragma once

#include <cstdint>
#include <deque>

#include "Orvane.Framework/Time/Now.h"

// All times are in milliseconds.
namespace Zendrik::Game {

// Takes samples of a changing value, and returns their average, the lowest and the highest one over the last `period`
// milliseconds. The latest sample always counts, however old it is. If there are no samples, all results are 0.
class PeriodAverageValue {
 public:
  PeriodAverageValue(const Framework::INow& now, std::int64_t period) : _now(now), _period(period) {}

  std::int64_t Value() const { return _currentValue; }
  void Set(std::int64_t value) { _currentValue = value; }
  // Adds the present value to the samples.
  void Update();
  void Reset();

  float Average();
  std::int64_t Min();
  std::int64_t Max();

 private:
  struct Sample {
    std::int64_t Ts, Value;
  };
  bool RemoveOld();

  const Framework::INow& _now;
  const std::int64_t _period;
  std::int64_t _currentValue = 0;
  std::int64_t _sum = 0;
  std::deque<Sample> _samples;
};

// A value that follows its target slowly: in each `period`, it changes by at most `amplitude`.
class SmoothChangeValue {
 public:
  SmoothChangeValue(const Framework::INow& now, std::int64_t startValue, std::int64_t amplitude, float period)
      : _now(now), _amplitude(amplitude), _period(period), _currentValue(startValue) {}

  std::int64_t Value() const { return _currentValue; }
  void SetTargetValue(std::int64_t value) { _targetValue = value; }
  // The first call, and the first one after Reset, usually moves the value all the way to its target.
  void Update();
  void Reset(std::int64_t startValue = 0);

 private:
  const Framework::INow& _now;
  const std::int64_t _amplitude;
  const float _period;
  std::int64_t _currentValue;
  std::int64_t _targetValue = 0;
  double _lastTs = 0;
};

}  // namespace Zendrik::Game
