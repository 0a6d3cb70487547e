#pragma once

namespace Zendrik::Game {

// Reports the start of a session to the analytics. Call it only when the server has stored when the player was created.
class IInitAnalytics {
 public:
  virtual ~IInitAnalytics() = default;
  virtual void SendInitAnalytics() = 0;
};

}  // namespace Zendrik::Game
