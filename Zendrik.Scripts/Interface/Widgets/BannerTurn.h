#pragma once

#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// Banners that come by themselves, and go after a moment, take turns. A coroutine that shows one begins so:
//
//   const BannerTurn turn;
//   co_await turn.Comes();
//
// The next one comes when that has ended, in whichever way.
class BannerTurn {
 public:
  BannerTurn() { _turns.push_back(this); }
  ~BannerTurn() { std::erase(_turns, this); }
  BannerTurn(const BannerTurn&) = delete;
  BannerTurn& operator=(const BannerTurn&) = delete;

  Framework::Awaiter<> Comes() const;
  // Whether one is shown or waits.
  static bool IsAnyTaken() { return !_turns.empty(); }

 private:
  bool IsNext() const { return _turns.front() == this; }

  static inline std::vector<const BannerTurn*> _turns;
};

}  // namespace Zendrik::Game
