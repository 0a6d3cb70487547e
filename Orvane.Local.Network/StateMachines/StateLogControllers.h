/*
 * Two controllers that log the state changes of the session's machines, one for the host and one
 * for a peer. They only listen: the machines reach them as const references, so logging can't
 * alter a state. Nothing is logged before Activate or after Deactivate.
 */
#pragma once

#include "Orvane.Local.Network/StateMachines/SessionStateMachines.h"
#include "Orvane.Tools/Controllers/Controllers.h"
#include "Orvane.Tools/StateMachine/StateMachineModel.h"

namespace Network {

class NetworkStatMachineLogController final : public Tools::IController {
 public:
  NetworkStatMachineLogController(const Tools::StateMachine::StateMachineModel<HostState>& stateMachine,
                                  INetworkLogger& logger)
      : _stateMachine(stateMachine), _logger(logger) {}

  void Activate() override;
  void Deactivate() override { _changed = {}; }

 private:
  void OnChanged(HostState oldState, HostState newState);

  // Kept by reference, as the logger is, so both must outlive the controller.
  const Tools::StateMachine::StateMachineModel<HostState>& _stateMachine;
  INetworkLogger& _logger;
  // Holds the listener that Activate adds; Deactivate puts an empty subscription in its place,
  // which ends the listening.
  Framework::Subscription _changed;
};

class NetworkPeerStatMachineLogController final : public Tools::IController {
 public:
  NetworkPeerStatMachineLogController(const NetworkPeerModel& peer,
                                      const Tools::StateMachine::StateMachineModel<NetworkPeerState>& stateMachine,
                                      INetworkLogger& logger)
      : _peer(peer), _stateMachine(stateMachine), _logger(logger) {}

  void Activate() override;
  void Deactivate() override { _changed = {}; }

 private:
  void OnChanged(NetworkPeerState oldState, NetworkPeerState newState);

  const NetworkPeerModel& _peer;
  const Tools::StateMachine::StateMachineModel<NetworkPeerState>& _stateMachine;
  INetworkLogger& _logger;
  Framework::Subscription _changed;
};

}  // namespace Network
