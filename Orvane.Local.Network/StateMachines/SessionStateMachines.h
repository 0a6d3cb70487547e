#pragma once

#include "Orvane.Local.Network/NetworkContext.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Tools/StateMachine/StateMachineDescription.h"

// The two state machines that connect to the game server, and connect again when the connection is lost. NetworkModel.h
// lists the steps. A machine goes to its next state when a condition holds, such as "the peer has a connection".
namespace Network {

enum class HostState { Disabled, StartHost, Running };
enum class NetworkPeerState { Disabled, ReceiveConnectionData, Connecting, Authorizing, Authorized };

using NetworkStateMachineDescription =
    Tools::StateMachine::StateMachineDescription<HostState, NetworkContext, NetworkModel>;
using NetworkPeerStateMachineDescription =
    Tools::StateMachine::StateMachineDescription<NetworkPeerState, NetworkContext, NetworkPeerModel,
                                                 const NetworkModel>;

// Keeps a host running while the network is enabled.
NetworkStateMachineDescription CreateNetworkDescription();
// Connects the user's peer to the game server while a host is running, and again whenever the connection is lost.
NetworkPeerStateMachineDescription CreateUserDescription();

}  // namespace Network
