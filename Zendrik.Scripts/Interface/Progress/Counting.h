#pragma once

#include <cstdint>
#include <functional>

#include "Orvane.DataBinding/Models/Properties.h"
#include "Orvane.Framework/Promises/Awaiter.h"

// Functions that change a number gradually, so that the player can see it rise or fall. Each of them sets the first
// number at once, and not only in the next frame.
namespace Zendrik::Game {

// Changes a property from its present value to `endValue`, within `duration` seconds. The owner of the property must
// stop the coroutine when the property is destroyed: StartTask(LerpProgress(...)).
Framework::Awaiter<> LerpProgress(DataBinding::SingleReactivePropertyAsset& property, float endValue, float duration,
                                  bool unscaledTime = false);

// Calls `onTick` in each frame with a number that goes from `start` to `end`, within `duration` seconds. As soon as
// `isComplete` returns true, jumps to the end.
Framework::Awaiter<> AnimateValue(std::int64_t start, std::int64_t end, float duration,
                                  std::function<void(std::int64_t)> onTick, std::function<bool()> isComplete = {});

// Counts from 0 to a number, within `duration` seconds. Calls `setCount` in each frame. Stops when it is destroyed.
class LongCounterAnimated {
 public:
  LongCounterAnimated(float duration, std::function<void(std::int64_t)> setCount)
      : _duration(duration), _setCount(std::move(setCount)) {}

  // Begins to count. If it is still counting, begins again.
  void Play(std::int64_t targetCount);

 private:
  float _duration;
  std::function<void(std::int64_t)> _setCount;
  Framework::Tasks _tasks;
};

}  // namespace Zendrik::Game
