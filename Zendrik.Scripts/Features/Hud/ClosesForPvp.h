#pragma once

// Marks windows that are closed when another survivor attacks (PvP). A view model derives from one of these types. All
// other windows stay open, and the fight begins only after the player has closed them.
namespace Zendrik::Game {

// The window closes as soon as another survivor attacks, while the player's character may still be walking.
struct IClosesAtPvpAlarm {};
// The window closes right before the fight with the other survivor, when everything else on the board has been shown.
struct IClosesAtPvpStart {};

}  // namespace Zendrik::Game
