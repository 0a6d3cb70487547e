#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "Orvane.Framework/Network.Client/NetworkPeer.h"
#include "Orvane.Local.Network/Commands/PeerCommands.h"
#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Network {

// Says to which game server a peer connects, and what the peer shows there to be let in.
struct PeerConnectionData {
  std::string Destination;  // the player's id at the game server
  std::string Token;        // the one from the grant
  Framework::IpAddress Address;
  std::string Host;
  std::int32_t Port = 0;
  std::int32_t StartRtt = 0;   // how many milliseconds an answer is expected to take at first
  int AttemptsLeft = 1;        // after that many more failures to connect, another address is tried
  int Unanswered = 0;          // attempts to connect without an answer since the last success
  bool MayBeReplaced = false;  // the account service may have sent a newer grant, which hasn't arrived

  bool operator==(const PeerConnectionData&) const = default;
};

// The connection to the game server, and how far it has come. While the peer is active, a state machine connects it by
// itself: it calls Connect, and then Authorize.
class NetworkPeerModel {
 public:
  NetworkPeerModel(NetworkSource source, INetworkLogger& logger) : _source(source), _logger(logger) {}

  NetworkSource Source() const { return _source; }
  bool IsActive() const { return _isActive; }
  const Tools::Property<bool>& IsAuthorized() const { return _isAuthorized; }
  // The rest of the game can use the connection only once it is authorized.
  const Tools::Property<bool>& IsConnected() const { return _isAuthorized; }

  bool HasConnection = false;
  std::optional<PeerConnectionData> ConnectionData;
  int Refusals = 0;  // how many tokens and grants were refused since the last success

  ExecutingTrigger Executing;
  // Called with what the server sends without being asked.
  Tools::Trigger1<const Framework::ReceivedNetworkPeerPacket&> PacketReceived;
  Tools::Trigger1<const Framework::UnreliableReceivedNetworkPeerPacket&> UnreliablePacketReceived;

  void Start();
  // Both need ConnectionData. Authorize shows the server the grant, by which the account service lets the player in.
  std::unique_ptr<Commands::ConnectPeerCommand> Connect();
  std::unique_ptr<Commands::AuthorizePeerCommand> Authorize();
  void SetAuthorized();
  void Disconnect();
  // Disconnects at once, and forgets the connection data.
  void Dispose();
  void ReceiveDisconnect(std::int32_t reason);
  void AddReliablePacket(const Framework::ReceivedNetworkPeerPacket& packet);
  void AddUnreliablePacket(const Framework::UnreliableReceivedNetworkPeerPacket& packet);

 private:
  const NetworkSource _source;
  INetworkLogger& _logger;
  bool _isActive = false;
  Tools::Property<bool> _isAuthorized;
};

}  // namespace Network
