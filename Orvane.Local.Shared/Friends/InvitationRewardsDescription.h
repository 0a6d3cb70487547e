#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"

namespace Zendrik::Shared {

// The first action gives the reward for the first invited friend, the second one that for the second, and so on.
struct InvitationRewardsDescription : Description {
  using Description::Description;

  std::vector<std::string> RewardActions;

  // Returns the id of the counter that says how many of these rewards the player has got.
  static std::string GetCurrentActionCounter(const std::string& id) { return "current_invitation_reward_" + id; }

  static void DeclareFields(Fields<InvitationRewardsDescription> fields) {
    fields("reward_actions", &InvitationRewardsDescription::RewardActions);
  }
};

}  // namespace Zendrik::Shared
