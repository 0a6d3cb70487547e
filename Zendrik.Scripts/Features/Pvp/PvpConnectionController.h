#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Network {
class NetworkModel;
}

namespace Zendrik::Game {

class CommandManagerModel;

enum class ClientPvpState { Idle, NotReady, Ready, Started, MakingDecision, AwaitingResult, PlayingResult };

// How far the client has come in an encounter. After a lost connection it says again that it is ready, if the server
// still waits for that.
class PvpConnectionController : public Service {
 public:
  PvpConnectionController(Shared::IUser& user, Network::NetworkModel& network, CommandManagerModel& commands)
      : _user(user), _network(network), _commands(commands) {}

  ClientPvpState State() const { return _state; }
  void SetState(ClientPvpState state);

 private:
  void OnConnectedChanged(const bool& was, const bool& isConnected);
  Awaiter<> ResendReady();

  Shared::IUser& _user;
  Network::NetworkModel& _network;
  CommandManagerModel& _commands;
  ClientPvpState _state = ClientPvpState::Idle;
  Framework::Subscription _connection;
};

}  // namespace Zendrik::Game
