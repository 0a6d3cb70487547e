#pragma once

#include <memory>

#include "Orvane.Local.Network/Commands/PeerCommands.h"
#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Local.Network/Session/NetworkPeerModel.h"
#include "Orvane.Local.Network/SignIn/NetworkAuthModel.h"

namespace Network {

class NetworkOptions;

// Starts and stops the host, which sends and receives all packets. Commands (Commands/NetworkCommand.h) do the work.
class HostModel {
 public:
  bool IsActive = false;  // whether a host is running
  ExecutingTrigger Executing;

  // The command's result says whether the host has started.
  std::unique_ptr<Commands::StartHostCommand> Start(Framework::AddressFamily family);
  void Stop();
};

// The session with the game server. Once it is started, two state machines (StateMachines/) connect by themselves, and
// do so again whenever the connection is lost:
//
//   1. The host is started: the client's end of the line, which sends and receives packets.
//   2. The player signs in, which gives a token. The client shows it to the account service, and gets a grant: the
//      address of the game server, and a second token for it (SignIn/Tokens.h).
//   3. The user's peer, which is the connection itself, connects to this address.
//   4. The peer authorizes: it shows the grant to the game server. From now on, messages can be sent.
class NetworkModel {
 public:
  NetworkModel(NetworkAuthModel& authModel, const NetworkOptions& requests, INetworkLogger& logger);

  bool IsEnabled() const { return _isEnabled; }
  bool IsHostRunning() const { return Host.IsActive; }

  // The player's id, by which the game server knows the peer. Throws an InvalidOperationError if there is no grant yet.
  const std::string& Uid() const;

  NetworkAuthModel& AuthModel;
  HostModel Host;
  NetworkPeerModel UserPeer;
  const NetworkOptions& RequestsModel;

  void Start();
  // Called when the host has failed. Disconnects and stops it, and a state machine then starts another one.
  void Stop();
  // Ends the session. Unlike after Stop, the client doesn't connect again by itself.
  void Dispose();

 private:
  void Log(const char* operation) const;

  INetworkLogger& _logger;
  bool _isEnabled = false;
};

}  // namespace Network
