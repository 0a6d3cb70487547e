#pragma once

#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Shared {
class UserClientData;
}

namespace Zendrik::Game {

struct AppClientInfo;
class CommandManagerModel;
class ExceptionsModel;
class ILobbyReloadController;
class TimeModel;

// Loads the player's state from the game server. From then on, the state also changes by itself, such as when a live
// event begins.
class LoadUserController final : public IDisposable {
 public:
  LoadUserController(CommandManagerModel& commands, TimeModel& time, Shared::UserClientData& user, AppClientInfo& info,
                     ExceptionsModel& exceptions, ILobbyReloadController& lobby)
      : _commands(commands), _time(time), _user(user), _info(info), _exceptions(exceptions), _lobby(lobby) {}

  // Returns false after a failure: the player has been told, or the game is loaded again.
  Awaiter<bool> Load();
  void Dispose() override;

 private:
  Awaiter<Framework::Reply> RequestState();
  bool TryRead(const Framework::Reply& reply);

  CommandManagerModel& _commands;
  TimeModel& _time;
  Shared::UserClientData& _user;
  AppClientInfo& _info;
  ExceptionsModel& _exceptions;
  ILobbyReloadController& _lobby;
  bool _isActive = false;  // true after the state has been loaded
};

}  // namespace Zendrik::Game
