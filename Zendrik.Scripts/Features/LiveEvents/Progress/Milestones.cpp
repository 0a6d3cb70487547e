#include "Zendrik.Scripts/Features/LiveEvents/Progress/Milestones.h"

#include <algorithm>

#include "Orvane.Local.Shared/Triggers/Triggers.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

// Returns what the milestone waits for if that is an amount, such as 100 points.
const Shared::AmountTrigger* AmountTriggerOf(const Shared::Milestone& milestone) {
  return dynamic_cast<const Shared::AmountTrigger*>(milestone.CompleteTrigger.get());
}

}  // namespace

std::string MilestoneSegment::Text() const {
  return NumberFormatter::AsLargeReward(Current) + " / " + NumberFormatter::AsLargeReward(Max);
}

MilestoneSegment GetMilestoneSegment(Shared::IUser& user, const Shared::MilestonesComponent& milestones) {
  MilestoneSegment segment = GetMilestoneSegment(user, milestones, milestones.Index.Value());
  segment.IsDone = milestones.Index.Value() >= std::ssize(milestones.Milestones);
  return segment;
}

MilestoneSegment GetMilestoneSegment(Shared::IUser& user, const Shared::MilestonesComponent& milestones,
                                     int milestone) {
  const std::vector<Shared::Milestone>& all = milestones.Milestones;
  if (all.empty()) return {};
  // If the player has reached all milestones, there is none with this index. Then take the last one.
  const std::size_t index = std::min<std::size_t>(milestone, all.size() - 1);
  const Shared::AmountTrigger* const trigger = AmountTriggerOf(all[index]);
  if (!trigger) return {.Milestone = &all[index]};  // it isn't reached by an amount, so there is nothing to count

  // For example, the player has 120 points (AmountToCheck), this milestone needs 150 (AmountToMatch), and the previous
  // one needed 100 (`begin`). Then the player has 20 (`current`) of 50 points (`max`).
  const Shared::AmountTrigger* const previous = index > 0 ? AmountTriggerOf(all[index - 1]) : nullptr;
  const std::int64_t begin = previous ? previous->AmountToMatch->GetLong(user) : 0;
  const std::int64_t max = trigger->AmountToMatch->GetLong(user) - begin;
  const std::int64_t current = trigger->AmountToCheck->GetLong(user) - begin;
  return {.Milestone = &all[index], .Current = std::min(current, max), .Max = max, .Begin = begin};
}

void SetUpMilestoneTooltip(TooltipInstancer& tooltip, Shared::IUser& user, const Shared::Milestone& milestone,
                           const std::string& smallText) {
  const Shared::AmountTrigger* const trigger = AmountTriggerOf(milestone);
  if (!trigger) return;  // the milestone isn't reached by points
  tooltip.GetActiveData<RewardBigTooltipData>()->Initialize(user, *milestone.CompleteReward, *trigger, smallText);
  tooltip.SetTooltipActiveStatus(true);
}

void SetUpBigRewardTooltip(TooltipInstancer& tooltip, Shared::IUser& user,
                           const Shared::MilestonesComponent& milestones, const std::string& smallText) {
  if (!milestones.Milestones.empty()) SetUpMilestoneTooltip(tooltip, user, milestones.Milestones.back(), smallText);
}

}  // namespace Zendrik::Game
