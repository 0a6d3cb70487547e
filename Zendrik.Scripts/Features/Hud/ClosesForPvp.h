#pragma once

// The windows that make way when another survivor is met: singleton view models that derive from one of these. A duel
// waits for all others.
namespace Zendrik::Game {

// At the alarm, while the player still walks there.
struct IClosesAtPvpAlarm {};
// When the board is at rest.
struct IClosesAtPvpStart {};

}  // namespace Zendrik::Game
