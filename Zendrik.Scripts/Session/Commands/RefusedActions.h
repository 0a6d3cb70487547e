#pragma once

#include <set>
#include <string>

#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

class ILobbyReloadController;

// Hears what becomes of what the client has done by itself. Where the server refuses it, the client is left with
// another state than the server's, and so the game is loaded anew. A service of the root: what is refused again after
// the reload would be so without end.
class RefusedActions : public Service {
 public:
  explicit RefusedActions(ILobbyReloadController& lobby) : _lobby(lobby) {}

  // Completes with the server's answer, whatever that is.
  Awaiter<> FollowUp(std::string id, CommandModel command);

 private:
  ILobbyReloadController& _lobby;
  std::set<std::string, std::less<>> _ids;
};

}  // namespace Zendrik::Game
