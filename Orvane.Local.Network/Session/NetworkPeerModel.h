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

// Where a peer connects, and with what.
struct PeerConnectionData {
  std::string Destination;
  std::string Token;
  Framework::IpAddress Address;
  std::string Host;
  std::int32_t Port = 0;
  std::int32_t StartRtt = 0;

  bool operator==(const PeerConnectionData&) const = default;
};

// The state of the connection to the game server. A state machine connects and authorizes by itself while it is active.
class NetworkPeerModel {
 public:
  NetworkPeerModel(NetworkSource source, INetworkLogger& logger) : _source(source), _logger(logger) {}

  NetworkSource Source() const { return _source; }
  bool IsActive() const { return _isActive; }
  const Tools::Property<bool>& IsAuthorized() const { return _isAuthorized; }
  // For the rest of the game, only an authorized peer is connected.
  const Tools::Property<bool>& IsConnected() const { return _isAuthorized; }

  bool HasConnection = false;
  std::optional<PeerConnectionData> ConnectionData;
  int Refusals = 0;  // of tokens and grants, in a row

  ExecutingTrigger Executing;
  // What the server pushes.
  Tools::Trigger1<const Framework::ReceivedNetworkPeerPacket&> PacketReceived;
  Tools::Trigger1<const Framework::UnreliableReceivedNetworkPeerPacket&> UnreliablePacketReceived;

  void Start();
  // Both need connection data.
  std::unique_ptr<Commands::ConnectPeerCommand> Connect();
  std::unique_ptr<Commands::AuthorizePeerCommand> Authorize();
  void SetAuthorized();
  void Disconnect();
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
