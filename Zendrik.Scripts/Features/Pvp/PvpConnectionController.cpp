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

void PvpConnectionController::SetState(ClientPvpState state) {
  _state = state;
  if (state == ClientPvpState::Ready || state == ClientPvpState::Idle) _connection = {};
  if (state != ClientPvpState::Ready) return;
  _connection =
      _network.UserPeer.IsConnected().Changed.Listen(Framework::On<&PvpConnectionController::OnConnectedChanged>(this));
}

void PvpConnectionController::OnConnectedChanged(const bool& was, const bool& isConnected) {
  using Framework::EnumName;
  if (was == isConnected) return;
  if (!isConnected) {
    return Engine::Logger::Log(
        fmt::format("PvpConnectionController.OnDisconnected on client state: {0}", EnumName(_state)));
  }
  const Shared::PvpStateData& server = PvpExtensions::ServerState(_user);
  Engine::Logger::Log(fmt::format("Restore pvp state: {0}({1}) client state:{2}", EnumName(server.State()),
                                  server.Timer.Value(), EnumName(_state)));
  if (_state == ClientPvpState::Ready && server.State() == Shared::PvpStateData::PvpState::WaitForPlayerReady) {
    Framework::Forget(ResendReady());
  }
}

Awaiter<> PvpConnectionController::ResendReady() {
  if (!Replies::HasRun(co_await _commands.Send<Shared::ReadyForPvpRequest>())) _state = ClientPvpState::Idle;
}

}  // namespace Zendrik::Game
