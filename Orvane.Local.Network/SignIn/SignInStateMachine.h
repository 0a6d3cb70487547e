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

// Returns the state machine that gets the player's token when the game asks NetworkAuthModel for it: either the stored
// token, or a new one. For a new one, the player chooses how to sign in, and the account service then gives the token.
NetworkAuthStateMachineDescription CreateTokenStateMachine();

}  // namespace Network
