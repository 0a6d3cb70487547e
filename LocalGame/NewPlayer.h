#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::LocalGame {

// Gives a state that has just been made, and is not yet active, what a new player starts with: seeds, the dice's tile
// weights, the first set of equipment, and the first path with its tiles. The tutorial and the first customization lie
// behind them. The same seed and time (in milliseconds since 1970) give the same player.
//
// Their id, name and server-owned part are left to the server.
void SetUpNewPlayer(Shared::IUser& user, std::uint64_t seed, std::int64_t now);

}  // namespace Zendrik::LocalGame
