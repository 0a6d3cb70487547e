#pragma once

#include <cstdint>
#include <functional>

#include "Orvane.DataBinding/Models/Properties.h"
#include "Orvane.Framework/Promises/Awaiter.h"

// Numbers that take their time. All make their first step inside the call.
namespace Zendrik::Game {

// From the value that it has. Whoever owns the property owns the wait: StartTask(LerpProgress(...)).
Framework::Awaiter<> LerpProgress(DataBinding::SingleReactivePropertyAsset& property, float endValue, float duration,
                                  bool unscaledTime = false);

// From one whole number to another. It jumps to the end as soon as isComplete says so.
Framework::Awaiter<> AnimateValue(std::int64_t start, std::int64_t end, float duration,
                                  std::function<void(std::int64_t)> onTick, std::function<bool()> isComplete = {});

// Counts from 0 to a target, for as long as it lives.
class LongCounterAnimated {
 public:
  LongCounterAnimated(float duration, std::function<void(std::int64_t)> setCount)
      : _duration(duration), _setCount(std::move(setCount)) {}

  // In place of a count that is under way.
  void Play(std::int64_t targetCount);

 private:
  float _duration;
  std::function<void(std::int64_t)> _setCount;
  Framework::Tasks _tasks;
};

}  // namespace Zendrik::Game
