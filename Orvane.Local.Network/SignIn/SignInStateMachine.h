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

// Returns the state machine that gets the tokens for which NetworkAuthModel is asked: either the stored one, or a new
// one. For a new one, the player chooses how to sign in, and the account service then gives the token.
NetworkAuthStateMachineDescription CreateTokenStateMachine();

}  // namespace Network
