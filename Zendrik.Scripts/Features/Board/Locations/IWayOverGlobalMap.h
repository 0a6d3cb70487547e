#pragma once

namespace Zendrik::Game {

// Lets the board use the map, on which the player can travel to a new location. The board only knows this interface,
// because the map is a feature of its own that uses the board.
class IWayOverGlobalMap {
 public:
  virtual ~IWayOverGlobalMap() = default;

  // Returns how many locations the map can show, or 0 while the map's scene isn't loaded.
  virtual int LandingPinCount() const = 0;
  // Lets the camera fly to the new location when the player opens the map the next time.
  virtual void RequestLandingCutscene() = 0;
};

}  // namespace Zendrik::Game
