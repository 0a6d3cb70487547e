#include "Zendrik.Scripts/Interface/Progress/Counting.h"

#include <algorithm>
#include <cmath>

#include "Engine/Frames/Waits.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Zendrik::Game {

Framework::Awaiter<> LerpProgress(DataBinding::SingleReactivePropertyAsset& property, float endValue, float duration,
                                  bool unscaledTime) {
  const float start = property.Value();
  for (float elapsed = 0; elapsed < duration; co_await Engine::NextFrame()) {
    elapsed += unscaledTime ? Engine::Time::UnscaledDelta() : Engine::Time::Delta();
    property.SetValue(std::lerp(start, endValue, std::min(elapsed / duration, 1.0f)));
  }
  property.SetValue(endValue);
}

Framework::Awaiter<> AnimateValue(std::int64_t start, std::int64_t end, float duration,
                                  std::function<void(std::int64_t)> onTick, std::function<bool()> isComplete) {
  for (float elapsed = 0; elapsed < duration && !(isComplete && isComplete()); co_await Engine::NextFrame()) {
    elapsed += Engine::Time::Delta();
    const float way = static_cast<float>(end - start) * std::min(elapsed / duration, 1.0f);
    onTick(start + Framework::ToInteger<std::int64_t>(std::nearbyint(way)));
  }
  onTick(end);
}

void LongCounterAnimated::Play(std::int64_t targetCount) {
  _tasks.Stop();
  if (_setCount) _tasks.Start(AnimateValue(0, targetCount, _duration, _setCount));
}

}  // namespace Zendrik::Game
