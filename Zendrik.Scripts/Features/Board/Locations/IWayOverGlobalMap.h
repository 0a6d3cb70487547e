#pragma once

namespace Zendrik::Game {

// What the board asks of the global map, which shows the way to a new location.
class IWayOverGlobalMap {
 public:
  virtual ~IWayOverGlobalMap() = default;

  // 0 while its scene is not loaded.
  virtual int LandingPinCount() const = 0;
  // When it is entered next, it flies to the new location.
  virtual void RequestLandingCutscene() = 0;
};

}  // namespace Zendrik::Game
