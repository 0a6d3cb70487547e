#pragma once

#include <optional>

#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

// What the server says when the client introduces itself.
struct ConnectionInit {
  std::int64_t CommandIndex;  // the number of the next command; the server has run all lower ones
  bool ServerCheatsEnabled;
};

// Introduces the client to the server: tells it which version of the configuration and of the stored player state this
// client uses. This can be done any number of times.
//
// Returns std::nullopt after a failure. The caller then needn't do anything: either the ExceptionsModel tells the
// player of the error, or the game is being loaded again.
Awaiter<std::optional<ConnectionInit>> InitConnection(CommandManagerModel& commands, int metadataVersion,
                                                      ExceptionsModel& exceptions);

}  // namespace Zendrik::Game
