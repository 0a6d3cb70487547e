#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// What inviting friends pays, one action for each friend.
struct InvitationRewardsDescription : Description {
  using Description::Description;

  std::vector<std::string> RewardActions;

  // The id of the counter that holds how many of the actions have been made.
  static std::string GetCurrentActionCounter(const std::string& id) { return "current_invitation_reward_" + id; }

  static void DeclareFields(Fields<InvitationRewardsDescription> fields) {
    fields("reward_actions", &InvitationRewardsDescription::RewardActions);
  }
};

}  // namespace Zendrik::Shared
