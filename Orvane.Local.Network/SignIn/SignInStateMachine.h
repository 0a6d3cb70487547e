#pragma once

#include "Orvane.Local.Network/NetworkContext.h"
#include "Orvane.Local.Network/SignIn/NetworkAuthModel.h"
#include "Orvane.Tools/StateMachine/StateMachineDescription.h"

namespace Network {

enum class NetworkAuthState {
  Disabled,
  TryLoadToken,
  SelectSocialAuth,
  GuestAuthorizing,
  FacebookAuthorizing,
  GameCenterAuthorizing,
  GooglePlayAuthorizing,
  OrvaneIdAuthorizing,
  RequestingTokenFromQv,
};

using NetworkAuthStateMachineDescription =
    Tools::StateMachine::StateMachineDescription<NetworkAuthState, NetworkContext, NetworkAuthModel>;

// Gets the tokens that the sign-in model is asked for: the stored one, or a new one from the account service after the
// sign-in that the player chooses.
NetworkAuthStateMachineDescription CreateTokenStateMachine();

}  // namespace Network
