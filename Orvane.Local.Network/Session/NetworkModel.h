#pragma once

#include <memory>

#include "Orvane.Local.Network/Commands/PeerCommands.h"
#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Local.Network/Session/NetworkPeerModel.h"
#include "Orvane.Local.Network/SignIn/NetworkAuthModel.h"

namespace Network {

class NetworkOptions;

class HostModel {
 public:
  bool IsActive = false;
  ExecutingTrigger Executing;

  // Tells whether the host started.
  std::unique_ptr<Commands::StartHostCommand> Start(Framework::AddressFamily family);
  void Stop();
};

// The session with the game server. While it is enabled, state machines keep a host running and the peer connected.
class NetworkModel {
 public:
  NetworkModel(NetworkAuthModel& authModel, const NetworkOptions& requests, INetworkLogger& logger);

  bool IsEnabled() const { return _isEnabled; }
  bool IsHostRunning() const { return Host.IsActive; }

  // The player's id in the game-server grant, which names the peer when it authorizes. Fails without a grant.
  const std::string& Uid() const;

  NetworkAuthModel& AuthModel;
  HostModel Host;
  NetworkPeerModel UserPeer;
  const NetworkOptions& RequestsModel;

  void Start();
  // Stops the host, which the state machine then starts anew.
  void Stop();
  void Dispose();

 private:
  void Log(const char* operation) const;

  INetworkLogger& _logger;
  bool _isEnabled = false;
};

}  // namespace Network
