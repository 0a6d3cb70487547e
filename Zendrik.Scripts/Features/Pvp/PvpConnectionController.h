#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Network {
class NetworkModel;
}

namespace Zendrik::Game {

class CommandManagerModel;

// How far the client has come in an encounter, in which the player meets another survivor. As soon as both players are
// ready, they have some seconds to decide whether to greet or to attack.
enum class ClientPvpState { Idle, NotReady, Ready, Started, MakingDecision, AwaitingResult, PlayingResult };

// If the connection is lost before the server has heard that the player is ready, this class tells the server again as
// soon as there is a connection. It also notices when the server has lost the encounter.
class PvpConnectionController : public IScopeTickable<SessionInstaller> {
 public:
  PvpConnectionController(Shared::IUser& user, Network::NetworkModel& network, CommandManagerModel& commands)
      : _user(user), _network(network), _commands(commands) {}

  ClientPvpState State() const { return _state; }
  // Has to be called at each step of the encounter.
  void SetState(ClientPvpState state);
  // Returns true if the server has been silent for so long that the player won't get an opponent, or a result, any
  // more. This isn't about the line: while that is cut, nothing counts as lost.
  bool IsEncounterLost() const;

  void ScopeTick() override;

 private:
  bool IsWaitingForServer() const;
  void OnConnectedChanged(const bool& wasConnected, const bool& isConnected);
  Awaiter<> ResendReady();

  Shared::IUser& _user;
  Network::NetworkModel& _network;
  CommandManagerModel& _commands;
  ClientPvpState _state = ClientPvpState::Idle;
  std::pair<int, std::int64_t> _lastSaid;  // the server's PvpState and Timer in the last frame
  double _secondsOfSilence = 0;            // how long these have stayed the same, although the player waits for news
  Framework::Subscription _connection;
};

}  // namespace Zendrik::Game
