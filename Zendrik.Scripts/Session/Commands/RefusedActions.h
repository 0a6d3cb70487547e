#pragma once

#include <set>
#include <string>

#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

class ILobbyReloadController;

// Checks whether the server accepts the actions that the client has already made. If the server refuses an action, the
// states of client and server differ, and so the game is loaded again. But if the server refuses the same action again
// afterwards, the game goes on. Otherwise, it would be loaded again and again. This service belongs to the root scope,
// which stays open when the game is loaded again. So the service still knows which actions were refused before.
class RefusedActions : public Service {
 public:
  explicit RefusedActions(ILobbyReloadController& lobby) : _lobby(lobby) {}

  // Waits for the server's reply to an action, or to an exchange of cards. Loads the game again if the server has
  // refused it for the first time.
  Awaiter<> FollowUp(std::string id, CommandModel command);

 private:
  ILobbyReloadController& _lobby;
  std::set<std::string, std::less<>> _refusedIds;  // those that the server has accepted again are removed
};

}  // namespace Zendrik::Game
