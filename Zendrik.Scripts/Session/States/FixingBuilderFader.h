#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// Hides the way to the repair of the base. Each completes with its fade.
class IFixingBuilderFader {
 public:
  virtual ~IFixingBuilderFader() = default;
  virtual Framework::Awaiter<> FadeIn() = 0;
  virtual Framework::Awaiter<> FadeOut() = 0;
};

}  // namespace Zendrik::Game
