/*
 * Writes a debug line to the network logger whenever the state of the host's machine or of a
 * peer's machine changes. Activate hangs OnChanged on the state's Changed event, and _changed
 * holds that subscription until Deactivate empties it.
 */
#include "Orvane.Local.Network/StateMachines/StateLogControllers.h"

#include <fmt/format.h>

#include "Orvane.Framework/Text/EnumName.h"

namespace Network {

using Framework::EnumName;

void NetworkStatMachineLogController::Activate() {
  _changed = _stateMachine.State().Changed.Listen(Framework::On<&NetworkStatMachineLogController::OnChanged>(this));
}

void NetworkStatMachineLogController::OnChanged(HostState oldState, HostState newState) {
  _logger.Debug(
      fmt::format("network state machine changed state from {0} to {1}", EnumName(oldState), EnumName(newState)));
}

void NetworkPeerStatMachineLogController::Activate() {
  _changed = _stateMachine.State().Changed.Listen(Framework::On<&NetworkPeerStatMachineLogController::OnChanged>(this));
}

void NetworkPeerStatMachineLogController::OnChanged(NetworkPeerState oldState, NetworkPeerState newState) {
  // The peer's id comes first, as it tells the lines of one peer from those of another.
  _logger.Debug(fmt::format("peer = {0} change state from {1} to {2}", IdOf(_peer.Source()), EnumName(oldState),
                            EnumName(newState)));
}

}  // namespace Network
