#pragma once

namespace Zendrik::Game {

// Reports the start of a session to the analytics. The report says when the player was created, so don't call this
// before the server has sent that time.
class IInitAnalytics {
 public:
  virtual ~IInitAnalytics() = default;
  virtual void SendInitAnalytics() = 0;
};

}  // namespace Zendrik::Game
