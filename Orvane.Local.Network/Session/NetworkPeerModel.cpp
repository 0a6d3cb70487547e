/*
 * Tracks the state of one peer and runs the commands that act on its connection. Connect and
 * Authorize both read ConnectionData, so it must be set before either is called. Whether the peer
 * is active is separate from whether it is connected: losing the connection leaves it active, and
 * only Dispose ends that. Received packets are handed straight to the listeners.
 */
#include "Orvane.Local.Network/Session/NetworkPeerModel.h"

#include <fmt/format.h>

namespace Network {

void NetworkPeerModel::Start() {
  _logger.Debug(fmt::format("[NetworkPeerModel] Start() | was active = {0}", _isActive));
  _isActive = true;
}

std::unique_ptr<Commands::ConnectPeerCommand> NetworkPeerModel::Connect() {
  // Throws if there is no connection data, for example after Dispose. This is why the log line
  // below can state HasConnectionData=true as fixed text.
  const PeerConnectionData& data = ConnectionData.value();
  _logger.Debug(fmt::format("[NetworkPeerModel] Connect() | HasConnectionData=true Address={0} port={1} rtt={2}",
                            data.Address.ToString(), data.Port, data.StartRtt));
  // Neither HasConnection nor the authorized state changes here. The caller learns the outcome
  // from the returned command.
  return Executing.Run<Commands::ConnectPeerCommand>(_source, data.Address, data.Port, data.StartRtt);
}

std::unique_ptr<Commands::AuthorizePeerCommand> NetworkPeerModel::Authorize() {
  const PeerConnectionData& data = ConnectionData.value();
  _logger.Debug(
      fmt::format("[NetworkPeerModel] Authorize() | HasConnectionData=true Destination={0}", data.Destination));
  return Executing.Run<Commands::AuthorizePeerCommand>(_source, data.Destination, data.Token);
}

void NetworkPeerModel::SetAuthorized() {
  _logger.Debug(fmt::format("[NetworkPeerModel] SetAuthorized() | previous={0}", _isAuthorized.Value()));
  _isAuthorized.SetValue(true);
}

// A state machine then connects the peer again. To stay disconnected, call Dispose.
void NetworkPeerModel::Disconnect() {
  _logger.Debug(fmt::format("[NetworkPeerModel] Disconnect() | HasConnection={0}, IsAuthorized={1}", HasConnection,
                            _isAuthorized.Value()));
  Executing.Run<Commands::DisconnectPeerCommand>(_source);
  // Cleared before the authorized state, so that a listener of that state already sees the peer as
  // disconnected.
  HasConnection = false;
  _isAuthorized.SetValue(false);
}

void NetworkPeerModel::Dispose() {
  _logger.Debug(fmt::format("[NetworkPeerModel] Dispose() | IsActive={0} HasConnection={1} IsAuthorized={2}", _isActive,
                            HasConnection, _isAuthorized.Value()));
  // A second call in a row ends here with a warning, and runs no command.
  if (!_isActive) {
    _logger.Warning("[NetworkPeerModel] Dispose() | not active");
    return;
  }

  ConnectionData.reset();
  _isActive = false;
  if (HasConnection) {
    // Cleared before the command runs. If ReceiveDisconnect is called during it, that finds no
    // connection and only logs a warning.
    HasConnection = false;
    Executing.Run<Commands::DisconnectNowPeerCommand>(_source);
  }
  _isAuthorized.SetValue(false);  // this comes last: the game hears of it, and may connect again at once
}

// A state machine notices that the connection has ended, and connects again.
void NetworkPeerModel::ReceiveDisconnect(std::int32_t reason) {
  _logger.Debug(fmt::format("[NetworkPeerModel] ReceiveDisconnect(reason={0}) | HasConnection={1}, IsAuthorized={2}",
                            reason, HasConnection, _isAuthorized.Value()));
  // A disconnect that arrives after Disconnect or Dispose has cleared the flag changes nothing.
  if (HasConnection) {
    HasConnection = false;
    _isAuthorized.SetValue(false);
  } else {
    _logger.Warning("[NetworkPeerModel] ReceiveDisconnect() | no active connection");
  }
}

void NetworkPeerModel::AddReliablePacket(const Framework::ReceivedNetworkPeerPacket& packet) {
  _logger.Debug(fmt::format("[NetworkPeerModel] AddReliablePacket() | bytes={0}", packet.Bytes.size()));
  PacketReceived.Call(packet);
}

void NetworkPeerModel::AddUnreliablePacket(const Framework::UnreliableReceivedNetworkPeerPacket& packet) {
  _logger.Debug(fmt::format("[NetworkPeerModel] AddUnreliablePacket() | bytes={0}", packet.Bytes.size()));
  UnreliablePacketReceived.Call(packet);
}

}  // namespace Network
