#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/LiveEvents/MilestonesComponent.h"

namespace Zendrik::Game {

class TooltipInstancer;

// How far the player is between the milestone before and the active one. Of a chain that is done: its last, full.
struct MilestoneSegment {
  const Shared::Milestone* Milestone = nullptr;  // none in an empty chain
  std::int64_t Current = 0, Max = 0;
  std::int64_t Begin = 0;  // the target of the milestone before
  bool IsDone = false;     // the whole chain

  float Share() const { return Max > 0 ? static_cast<float>(Current) / static_cast<float>(Max) : 0; }
  // "20 / 50"
  std::string Text() const;
};
MilestoneSegment GetMilestoneSegment(Shared::IUser& user, const Shared::MilestonesComponent& milestones);
// The same on the way to another.
MilestoneSegment GetMilestoneSegment(Shared::IUser& user, const Shared::MilestonesComponent& milestones, int milestone);

// These fill a RewardBigTooltipData with a milestone's reward and the whole way there, and let it open. The second is
// for the chain's last.
void SetUpMilestoneTooltip(TooltipInstancer& tooltip, Shared::IUser& user, const Shared::Milestone& milestone,
                           const std::string& smallText);
void SetUpBigRewardTooltip(TooltipInstancer& tooltip, Shared::IUser& user,
                           const Shared::MilestonesComponent& milestones, const std::string& smallText = {});

}  // namespace Zendrik::Game
