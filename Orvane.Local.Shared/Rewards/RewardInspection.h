#pragma once

#include <span>

#include "Orvane.Local.Shared/Rewards/Reward.h"

// What a reward would give, for screens to show. Nothing is awarded, but amounts are evaluated. To find the rewards of
// a kind in a tree, see Composites.h.
namespace Zendrik::Shared {

struct CompositeReward;

struct CounterValue {
  std::string CounterId;
  std::int64_t Value;

  bool operator==(const CounterValue&) const = default;
};

// The sum for each counter, in the order of their first rewards. Looks into composites only.
std::vector<CounterValue> GetCountersValues(const Reward& reward, IUser& user);
// Also follows the branch that a requirement would take now.
std::int64_t GetCounterValue(const Reward& reward, std::string_view counter, IUser& user);
// Every counter that is added to or set, one by one. A requirement at the top takes the branch given, all others their
// true branch.
std::vector<CounterValue> GetCounterInfoFrom(const Reward& reward, IUser& user, bool requirementResult = true);

// The composite's own counter rewards for these counters, or null when it has none.
std::shared_ptr<const CompositeReward> TryGetCountersByFilter(const CompositeReward& reward,
                                                              std::span<const std::string_view> filter);
std::shared_ptr<const CompositeReward> TryGetFriendReferralCounters(const CompositeReward& reward);

}  // namespace Zendrik::Shared
