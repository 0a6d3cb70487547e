#pragma once

// Marks windows that are closed when another survivor attacks (PvP). A view model derives from one of these types. The
// fight begins only when no window is open any more.
namespace Zendrik::Game {

// For windows that close as soon as another survivor attacks, while the player's character may still be walking.
struct IClosesAtPvpAlarm {};
// These windows close right before the fight, when everything else on the board has been shown.
struct IClosesAtPvpStart {};

}  // namespace Zendrik::Game
