#pragma once

#include "Orvane.DataBinding/Tweens/CounterTweens.h"

namespace Zendrik::Game {

// Counts up or down to a new number, and shows large ones as "12.3K".
class LargeCounterAnimation : public DataBinding::CounterTween<std::int64_t> {
  std::string TextOf(std::int64_t value) const override;
};

}  // namespace Zendrik::Game
