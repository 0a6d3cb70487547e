#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// The name and the picture that a reward screen shows when the reward comes from an event or a gift.
struct IEventBanner {
  std::string Name;
  SpriteReference Banner;
};

}  // namespace Zendrik::Game
