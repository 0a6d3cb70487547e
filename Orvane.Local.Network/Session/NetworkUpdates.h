#pragma once

#include "Orvane.Local.Network/NetworkContext.h"
#include "Orvane.Local.Network/Session/NetworkComponent.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Tools/Controllers/Systems.h"

// The host receives in a thread of its own. Once in each frame, these two systems pass on to the session's models what
// the host has received.
namespace Network {

// Stops the host if it reports an error. A state machine then starts another host.
class NetworkHostUpdateSystem final : public Tools::SystemBase {
 public:
  NetworkHostUpdateSystem(NetworkContext& context, NetworkModel& model, NetworkComponent& component)
      : _context(context), _model(model), _component(component) {}
  void Update(float deltaTime) override;

 private:
  NetworkContext& _context;
  NetworkModel& _model;
  NetworkComponent& _component;
};

// Coroutines that wait for an answer of the server continue while this system is updated.
class NetworkPeerUpdateSystem final : public Tools::SystemBase {
 public:
  NetworkPeerUpdateSystem(NetworkPeerModel& model, NetworkComponent& component)
      : _model(model), _component(component) {}
  void Update(float deltaTime) override;

 private:
  void Handle(const Framework::ReceivedNetworkPeerPacket& packet) { _model.AddReliablePacket(packet); }
  void Handle(const Framework::UnreliableReceivedNetworkPeerPacket& packet) { _model.AddUnreliablePacket(packet); }
  void Handle(const Framework::DisconnectedNetworkPeerPacket& packet) { _model.ReceiveDisconnect(packet.Reason); }

  NetworkPeerModel& _model;
  NetworkComponent& _component;
};

}  // namespace Network
