/*
 * Coroutines that move a number towards its end by the share of the duration that has passed, one
 * step per frame. After the loop both set the end value itself, so the result is exact however the
 * frames fall. With a duration of 0 the loop is skipped, and only the end value is set.
 */
#include "Zendrik.Scripts/Interface/Progress/Counting.h"

#include <algorithm>
#include <cmath>

#include "Engine/Frames/Waits.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Zendrik::Game {

// With `unscaledTime`, `duration` counts real seconds, and not those of the game, which can pass more slowly.
Framework::Awaiter<> LerpProgress(DataBinding::SingleReactivePropertyAsset& property, float endValue, float duration,
                                  bool unscaledTime) {
  const float start = property.Value();
  float elapsed = 0;
  while (elapsed < duration) {
    elapsed += unscaledTime ? Engine::Time::UnscaledDelta() : Engine::Time::Delta();
    const float progress = std::min(elapsed / duration, 1.0f);
    property.SetValue(std::lerp(start, endValue, progress));
    co_await Engine::NextFrame();
  }
  property.SetValue(endValue);
}

Framework::Awaiter<> AnimateValue(std::int64_t start, std::int64_t end, float duration,
                                  std::function<void(std::int64_t)> onTick, std::function<bool()> isComplete) {
  float elapsed = 0;
  while (elapsed < duration) {
    const bool shouldJumpToEnd = isComplete && isComplete();
    if (shouldJumpToEnd) break;

    elapsed += Engine::Time::Delta();
    const float progress = std::min(elapsed / duration, 1.0f);
    // From 100 to 200 in 2 seconds, after 0.5 seconds: progress is 0.25 and change is 25, so
    // onTick gets 125.
    const float change = static_cast<float>(end - start) * progress;
    onTick(start + Framework::ToInteger<std::int64_t>(std::nearbyint(change)));
    co_await Engine::NextFrame();
  }
  onTick(end);
}

void LongCounterAnimated::Play(std::int64_t targetCount) {
  // An earlier count has to end first, or both would call _setCount in turn.
  _tasks.Stop();
  if (_setCount) _tasks.Start(AnimateValue(0, targetCount, _duration, _setCount));
}

}  // namespace Zendrik::Game
