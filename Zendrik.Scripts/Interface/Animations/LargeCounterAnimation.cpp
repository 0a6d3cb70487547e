/*
 * Gives the counter tween its text for a number by passing the value to the formatter for rewards.
 */
#include "Zendrik.Scripts/Interface/Animations/LargeCounterAnimation.h"

#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<LargeCounterAnimation> classes;

}  // namespace

std::string LargeCounterAnimation::TextOf(std::int64_t value) const {
  return NumberFormatter::AsReward(value);
}

}  // namespace Zendrik::Game
