#pragma once

// Marks windows that are closed when another survivor attacks (PvP). A view model derives from one of these types. All
// other windows stay open, and the fight begins only after the player has closed them.
namespace Zendrik::Game {

// The window closes at the alarm, while the player's character may still be walking.
struct IClosesAtPvpAlarm {};
// The window closes when everything on the board has been shown, right before the fight.
struct IClosesAtPvpStart {};

}  // namespace Zendrik::Game
