#pragma once

#include <optional>

#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

struct ConnectionInit {
  std::int64_t CommandIndex;  // the server has run every lower number, and no other
  bool ServerCheatsEnabled;
};

// Tells the server the versions of the state's layout and of the configuration. It takes no number, and may be asked
// any number of times. Nothing after a failure, which is then on the error bus, or where the game is loaded anew.
Awaiter<std::optional<ConnectionInit>> InitConnection(CommandManagerModel& commands, int metadataVersion,
                                                      ExceptionsModel& exceptions);

}  // namespace Zendrik::Game
