#pragma once

#include <set>
#include <string>

#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

class ILobbyReloadController;

// If the server refuses an action that the client has already made, their states differ, and so the game is loaded
// again. This isn't repeated before the server has accepted the same action. The service belongs to the root scope, so
// that it still knows afterwards which actions were refused.
class RefusedActions : public Service {
 public:
  explicit RefusedActions(ILobbyReloadController& lobby) : _lobby(lobby) {}

  // Waits for the server's reply to an action, or to something else that the client has already done.
  Awaiter<> FollowUp(std::string id, CommandModel command);

 private:
  ILobbyReloadController& _lobby;
  std::set<std::string, std::less<>> _refusedIds;  // those that the server has accepted again are removed
};

}  // namespace Zendrik::Game
