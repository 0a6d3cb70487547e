#pragma once

#include <optional>

#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

// What the server says when the client introduces itself.
struct ConnectionInit {
  std::int64_t CommandIndex;  // the number of the next command; the server has run all lower ones
  bool ServerCheatsEnabled;
};

// Tells the server which version of the configuration and of the stored player state this client uses. Returns
// std::nullopt after a failure. Then the player has been told, or the game is being loaded again.
Awaiter<std::optional<ConnectionInit>> InitConnection(CommandManagerModel& commands, int metadataVersion,
                                                      ExceptionsModel& exceptions);

}  // namespace Zendrik::Game
