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

void LongCounterAnimated::Play(std::int64_t targetCount) {
  _tasks.Stop();
  if (_setCount) _tasks.Start(Count(targetCount));
}

Framework::Awaiter<> LongCounterAnimated::Count(std::int64_t targetCount) {
  for (float elapsed = 0; elapsed < _duration; co_await Engine::NextFrame()) {
    elapsed += Engine::Time::Delta();
    const float count = static_cast<float>(targetCount) * std::min(elapsed / _duration, 1.0f);
    _setCount(Framework::ToInteger<std::int64_t>(std::nearbyint(count)));
  }
  _setCount(targetCount);
}

}  // namespace Zendrik::Game
