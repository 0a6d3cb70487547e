#pragma once

#include <chrono>
#include <functional>
#include <string>
#include <thread>

#include "LocalServer/GameServer.h"
#include "Orvane.Framework/Network.Client/EnetHost.h"
#include "Orvane.Local.Network/Commands/NetworkCommandController.h"
#include "Orvane.Local.Network/Session/NetworkUpdates.h"
#include "Orvane.Local.Network/StateMachines/SessionStateMachines.h"
#include "Orvane.Local.Network/Tests/TestLog.h"
#include "Orvane.Tools/StateMachine/StateMachineRunners.h"

namespace LocalServer {

// A client's whole session as the game runs it. A frame takes 16 ms of the session's own time, however short it is.
class ClientSession {
 public:
  ClientSession(Framework::AddressFamily family, GameServer& server);
  ~ClientSession();

  void Frame();
  // False when the condition does not come true in the end.
  bool RunUntil(const std::function<bool()>& condition);
  bool RunUntilConnected() {
    return RunUntil([this] { return Model.UserPeer.IsConnected().Value(); });
  }
  std::shared_ptr<Framework::INetworkPeer> Peer() const { return Component.TryGetPeer(Network::NetworkSource::User); }
