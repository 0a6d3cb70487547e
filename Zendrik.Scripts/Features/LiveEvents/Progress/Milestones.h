#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/LiveEvents/MilestonesComponent.h"

namespace Zendrik::Game {

class TooltipInstancer;

// How far the player is on the way from one milestone of a live event to the next. If the milestones are at 100 and 150
// points, a player with 120 points has got 20 of the 50 points in between: Current is 20, Max is 50 and Begin is 100.
struct MilestoneSegment {
  const Shared::Milestone* Milestone = nullptr;  // where the way leads; null if the event has no milestones
  std::int64_t Current = 0, Max = 0;
  std::int64_t Begin = 0;
  bool IsDone = false;  // whether the player has reached all milestones

  // Returns 0.4 if the player has 20 of the 50 points.
  float Share() const { return Max > 0 ? static_cast<float>(Current) / static_cast<float>(Max) : 0; }
  // Returns a text such as "20 / 50".
  std::string Text() const;
};
// If the player has reached all milestones, the result is about the last one, and its IsDone is true.
MilestoneSegment GetMilestoneSegment(Shared::IUser& user, const Shared::MilestonesComponent& milestones);
// Returns how far the player is on the way to the milestone with this index, counted from the milestone before it.
MilestoneSegment GetMilestoneSegment(Shared::IUser& user, const Shared::MilestonesComponent& milestones, int milestone);

// `smallText` is the key of the text below the prize.
void SetUpMilestoneTooltip(TooltipInstancer& tooltip, Shared::IUser& user, const Shared::Milestone& milestone,
                           const std::string& smallText);
// Does the same as SetUpMilestoneTooltip, for the last milestone of the event.
void SetUpBigRewardTooltip(TooltipInstancer& tooltip, Shared::IUser& user,
                           const Shared::MilestonesComponent& milestones, const std::string& smallText = {});

}  // namespace Zendrik::Game
