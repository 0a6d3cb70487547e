#pragma once

#include <cstdint>
#include <functional>

#include "Orvane.DataBinding/Models/Properties.h"
#include "Orvane.Framework/Promises/Awaiter.h"

// Functions that change a number gradually, so that the player can see it rise or fall. Each of them sets the first
// number at once, and not only in the next frame.
namespace Zendrik::Game {

// The owner of the property must stop the coroutine when the property is destroyed: StartTask(LerpProgress(...)).
Framework::Awaiter<> LerpProgress(DataBinding::SingleReactivePropertyAsset& property, float endValue, float duration,
                                  bool unscaledTime = false);

// As soon as `isComplete` returns true, the number jumps to `end`.
Framework::Awaiter<> AnimateValue(std::int64_t start, std::int64_t end, float duration,
                                  std::function<void(std::int64_t)> onTick, std::function<bool()> isComplete = {});

// Counts from 0 to a number, within `duration` seconds.
class LongCounterAnimated {
 public:
  LongCounterAnimated(float duration, std::function<void(std::int64_t)> setCount)
      : _duration(duration), _setCount(std::move(setCount)) {}

  void Play(std::int64_t targetCount);

 private:
  float _duration;
  std::function<void(std::int64_t)> _setCount;
  Framework::Tasks _tasks;
};

}  // namespace Zendrik::Game
