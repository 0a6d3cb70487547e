#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// What a reward screen shows of the event that gave the reward.
struct IEventBanner {
  std::string Name;
  SpriteReference Banner;
};

}  // namespace Zendrik::Game
