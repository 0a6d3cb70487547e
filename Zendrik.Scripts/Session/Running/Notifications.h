#pragma once

namespace Zendrik::Game {

// Sends the analytics' record of a session's start. It is asked to once the server has stamped the player's creation.
class IInitAnalytics {
 public:
  virtual ~IInitAnalytics() = default;
  virtual void SendInitAnalytics() = 0;
};

}  // namespace Zendrik::Game
