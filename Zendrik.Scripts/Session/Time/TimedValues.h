#pragma once

#include <cstdint>
#include <deque>

#include "Orvane.Framework/Time/Now.h"

// Values that go by a clock. Times are milliseconds.
namespace Zendrik::Game {

// What a value has been over the last period. The newest sample counts however old it is; without any, all is 0.
class PeriodAverageValue {
 public:
  PeriodAverageValue(const Framework::INow& now, std::int64_t period) : _now(now), _period(period) {}

  std::int64_t Value() const { return _currentValue; }
  void Set(std::int64_t value) { _currentValue = value; }
  // Takes a sample of the value.
  void Update();
  void Reset();

  float Average();
  std::int64_t Min();
  std::int64_t Max();

 private:
  struct Sample {
    std::int64_t Ts, Value;
  };
  // False when there are no samples.
  bool RemoveOld();

  const Framework::INow& _now;
  const std::int64_t _period;
  std::int64_t _currentValue = 0;
  std::int64_t _sum = 0;
  std::deque<Sample> _samples;
};

// Follows its target by at most the amplitude in each period.
class SmoothChangeValue {
 public:
  SmoothChangeValue(const Framework::INow& now, std::int64_t startValue, std::int64_t amplitude, float period)
      : _now(now), _amplitude(amplitude), _period(period), _currentValue(startValue) {}

  std::int64_t Value() const { return _currentValue; }
  void SetTargetValue(std::int64_t value) { _targetValue = value; }
  // The first step, also after a reset, counts its time from the clock's zero.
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
