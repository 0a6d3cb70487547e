#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// Covers the screen while the player is taken to the repair of the base, or out of it.
class IFixingBuilderFader {
 public:
  virtual ~IFixingBuilderFader() = default;
  virtual Framework::Awaiter<> FadeIn() = 0;
  virtual Framework::Awaiter<> FadeOut() = 0;
};

}  // namespace Zendrik::Game
