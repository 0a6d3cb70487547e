#include "Zendrik.Scripts/Features/Pvp/PvpConnectionController.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Framework/Text/EnumName.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Zendrik.Scripts/Features/Pvp/PvpExtensions.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

const Services<PvpConnectionController> services;

// Notes how far the client has come in an encounter. From Ready until Idle, which means that the encounter has ended,
// OnConnectedChanged is called when the connection is lost or is there again.
void PvpConnectionController::SetState(ClientPvpState state) {
  _state = state;
  if (state == ClientPvpState::Ready || state == ClientPvpState::Idle) _connection = {};  // ends an earlier watch
  if (state != ClientPvpState::Ready) return;
  _connection =
      _network.UserPeer.IsConnected().Changed.Listen(Framework::On<&PvpConnectionController::OnConnectedChanged>(this));
}

// After the connection was lost and is there again, tells the server once more that the player is ready, if it still
// waits for that.
void PvpConnectionController::OnConnectedChanged(const bool& wasConnected, const bool& isConnected) {
  using Framework::EnumName;
  if (wasConnected == isConnected) return;
  if (!isConnected) {
    Engine::Logger::Log(fmt::format("PvpConnectionController.OnDisconnected on client state: {0}", EnumName(_state)));
    return;
  }

  const Shared::PvpStateData& server = PvpExtensions::ServerState(_user);
  Engine::Logger::Log(fmt::format("Restore pvp state: {0}({1}) client state:{2}", EnumName(server.State()),
                                  server.Timer.Value(), EnumName(_state)));
  const bool isServerWaiting = server.State() == Shared::PvpStateData::PvpState::WaitForPlayerReady;
  if (_state == ClientPvpState::Ready && isServerWaiting) Framework::Forget(ResendReady());
}

Awaiter<> PvpConnectionController::ResendReady() {
  const bool isAccepted = Replies::HasRun(co_await _commands.Send<Shared::ReadyForPvpRequest>());
  if (!isAccepted) _state = ClientPvpState::Idle;
}

}  // namespace Zendrik::Game
