#pragma once

#include "Orvane.Framework/Replication/Enum.h"

namespace Zendrik::Shared {

// Guards against a configuration that leads in a circle, such as a tile whose reward makes the player stand on the same
// tile again. Without this guard, the program would run out of stack and crash.
//
// Code that follows a reference to another description keeps a Nesting until it is done with that description:
//
//   const Nesting nesting(tile);
//   return tile.StandReward->Award(user);
//
// The constructor throws an InvalidOperationError that names the description if 200 of them exist on this thread. No
// sound configuration needs nearly as many.
class Nesting {
 public:
  explicit Nesting(const Framework::Replication::EnumItem& description) {
    if (_depth == MaxDepth) [[unlikely]]
      ThrowCircle(description);
    ++_depth;
  }
  ~Nesting() { --_depth; }
  Nesting(const Nesting&) = delete;
  Nesting& operator=(const Nesting&) = delete;

 private:
  static constexpr int MaxDepth = 200;
  [[noreturn]] static void ThrowCircle(const Framework::Replication::EnumItem& description);

  static constinit thread_local int _depth;
};

}  // namespace Zendrik::Shared
