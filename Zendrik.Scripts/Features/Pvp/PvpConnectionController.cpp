#include "Zendrik.Scripts/Features/Pvp/PvpConnectionController.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/EnumName.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Pvp/PvpExtensions.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {

const Services<PvpConnectionController> services;

// Between the states Ready and Idle, OnConnectedChanged is called whenever the connection is lost or restored.
void PvpConnectionController::SetState(ClientPvpState state) {
  _state = state;

  const bool hasBegun = state == ClientPvpState::Ready;
  const bool hasEnded = state == ClientPvpState::Idle;
  if (hasBegun || hasEnded) _connection = {};  // stop listening for the last encounter
  if (!hasBegun) return;
  _connection =
      _network.UserPeer.IsConnected().Changed.Listen(Framework::On<&PvpConnectionController::OnConnectedChanged>(this));
}

// Counts how long the server has said nothing new about an encounter whose result it owes the player.
void PvpConnectionController::ScopeTick() {
  const Shared::PvpStateData& server = PvpExtensions::ServerState(_user);
  const std::pair said{server.StateData.Value(), server.Timer.Value()};
  const bool hasNews = std::exchange(_lastSaid, said) != said;
  if (hasNews || !IsWaitingForServer()) {
    _secondsOfSilence = 0;
    return;
  }

  // Until the server has heard everything, it can't answer. So the silence only grows while there is a connection.
  const bool hasServerHeardAll = _network.UserPeer.IsConnected().Value() && _commands.Count() == 0;
  // After the machine has slept, this frame is very long, and what the server has sent meanwhile isn't read yet.
  if (hasServerHeardAll) _secondsOfSilence += std::min(Engine::Time::UnscaledDelta(), 1.0f);
}

bool PvpConnectionController::IsWaitingForServer() const {
  const bool hasEncounter = _user.PvpData().PvpAwaiting.Value() >= 0;
  const bool isBoardBusy = _state == ClientPvpState::NotReady;  // the server has to wait for the player
  return hasEncounter && !isBoardBusy && !PvpExtensions::HasUnusedPvpResult(_user);
}

bool PvpConnectionController::IsEncounterLost() const {
  const Shared::PvpStateData& server = PvpExtensions::ServerState(_user);
  const bool isKnownToServer = server.State() != Shared::PvpStateData::PvpState::None;
  const double secondsToDecide = static_cast<double>(server.Timer.Value()) / 1000;
  // A server that knows of the encounter may still look for an opponent, or let the two decide.
  const double allowedSilence = isKnownToServer ? 30 + secondsToDecide : 10;
  return _secondsOfSilence > allowedSilence;
}

// The server may not have heard yet that the player is ready.
void PvpConnectionController::OnConnectedChanged(const bool& wasConnected, const bool& isConnected) {
  using Framework::EnumName;
  if (wasConnected == isConnected) return;  // nothing has changed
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

// If the server refuses the message, the encounter is over.
Awaiter<> PvpConnectionController::ResendReady() {
  const bool isAccepted = Replies::HasRun(co_await _commands.Send<Shared::ReadyForPvpRequest>());
  if (!isAccepted) _state = ClientPvpState::Idle;
}

}  // namespace Zendrik::Game
