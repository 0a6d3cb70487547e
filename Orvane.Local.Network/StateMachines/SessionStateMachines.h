#pragma once

#include "Orvane.Local.Network/NetworkContext.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Tools/StateMachine/StateMachineDescription.h"

// The two machines that keep the session alive by themselves. They read the flags of the session's models; what their
// states do changes those flags.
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
// Takes the user's peer to an authorized connection, and back there whenever something is lost.
NetworkPeerStateMachineDescription CreateUserDescription();

}  // namespace Network
