#include "Zendrik.Scripts/Features/LiveEvents/Progress/Milestones.h"

#include <algorithm>

#include "Orvane.Local.Shared/Triggers/Triggers.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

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
  const std::vector<Shared::Milestone>& chain = milestones.Milestones;
  if (chain.empty()) return {};
  const std::size_t index = std::min<std::size_t>(milestone, chain.size() - 1);
  const Shared::AmountTrigger* const trigger = AmountTriggerOf(chain[index]);
  if (!trigger) return {&chain[index]};
  const Shared::AmountTrigger* const before = index > 0 ? AmountTriggerOf(chain[index - 1]) : nullptr;
  const std::int64_t begin = before ? before->AmountToMatch->GetLong(user) : 0;
  const std::int64_t max = trigger->AmountToMatch->GetLong(user) - begin;
  return {&chain[index], std::min(trigger->AmountToCheck->GetLong(user) - begin, max), max, begin};
}

void SetUpMilestoneTooltip(TooltipInstancer& tooltip, Shared::IUser& user, const Shared::Milestone& milestone,
                           const std::string& smallText) {
  const Shared::AmountTrigger* const trigger = AmountTriggerOf(milestone);
  if (!trigger) return;
  tooltip.GetActiveData<RewardBigTooltipData>()->Initialize(user, *milestone.CompleteReward, *trigger, smallText);
  tooltip.SetTooltipActiveStatus(true);
}

void SetUpBigRewardTooltip(TooltipInstancer& tooltip, Shared::IUser& user,
                           const Shared::MilestonesComponent& milestones, const std::string& smallText) {
  if (!milestones.Milestones.empty()) SetUpMilestoneTooltip(tooltip, user, milestones.Milestones.back(), smallText);
}

}  // namespace Zendrik::Game
