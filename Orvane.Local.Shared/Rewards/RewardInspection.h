#pragma once

#include <span>
#include <vector>

#include "Orvane.Local.Shared/Rewards/Reward.h"

// Functions that tell what a reward would give, so that screens can show it. The player doesn't get anything, and no
// random numbers are drawn: whatever chance will decide has its least value. Only GetCountersValues draws them, and is
// for the rules.
//
// To find all rewards of a certain kind, use Composites.h instead.
namespace Zendrik::Shared {

struct Amount;
struct CompositeReward;

struct CounterValue {
  std::string CounterId;
  std::int64_t Value;

  bool operator==(const CounterValue&) const = default;
};

// What a screen can tell of the amount before the player gets it. Of 80 to 120 supplies, this is 80.
std::int64_t AmountToShow(const Amount& amount, IUser& user);

// Returns the parts of which the reward consists for this player now: of a part with a requirement, only the side that
// is due. A part from which chance would choose stays whole.
std::vector<const Reward*> GetDueParts(const Reward& reward, IUser& user);

// Only counts CounterRewards: the reward itself, or those in a CompositeReward.
std::vector<CounterValue> GetCountersValues(const Reward& reward, IUser& user);
// If a part of the reward depends on a requirement, only what the player would get now counts.
std::int64_t GetCounterValue(const Reward& reward, std::string_view counter, IUser& user);
// Returns one element for each part of the reward that adds to a counter or sets one. If the reward itself is a
// RequirementReward, `requirementResult` says whether to look at its TrueReward or its FalseReward. Of a
// RequirementReward inside the reward, this always looks at the TrueReward.
std::vector<CounterValue> GetCounterInfoFrom(const Reward& reward, IUser& user, bool requirementResult = true);

// Returns a reward with only those parts that add to one of these counters, or null if there are none.
std::shared_ptr<const CompositeReward> TryGetCountersByFilter(const CompositeReward& reward,
                                                              std::span<const std::string_view> filter);

// The screen on which players invite friends shows the supply and the energy in the reward.
std::shared_ptr<const CompositeReward> TryGetFriendReferralCounters(const CompositeReward& reward);

}  // namespace Zendrik::Shared
