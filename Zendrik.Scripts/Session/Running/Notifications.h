#pragma once

namespace Zendrik::Game {

// The report says when the player was created, so don't send it before the server has told this.
class IInitAnalytics {
 public:
  virtual ~IInitAnalytics() = default;
  virtual void SendInitAnalytics() = 0;
};

}  // namespace Zendrik::Game
