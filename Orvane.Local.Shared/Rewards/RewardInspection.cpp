/*
 * Works out what a reward would give by walking its tree and recognising the structural kinds with
 * dynamic_cast, without calling Award. Each public function that returns a list creates it and
 * hands it to a recursive helper, which appends to it in the order of the parts. The walks differ
 * in which kinds they enter and in how they treat requirements, so a new structural kind has to be
 * considered in each of them. A kind that a walk doesn't know is skipped, except in GetDueParts,
 * which keeps it whole.
 */
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"

#include <algorithm>

#include "Orvane.Local.Shared/Amounts/AmountModifier.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"

namespace Zendrik::Shared {

namespace {

// Merges amounts by counter, in the order in which the counters first appear. Supply 100, energy 1
// and supply 50 become supply 150 and energy 1, whereas ListCounters would give three elements.
void SumCounters(const Reward& reward, IUser& user, std::vector<CounterValue>& sums) {
  if (const auto* composite = dynamic_cast<const CompositeReward*>(&reward)) {
    for (const RewardPointer& child : composite->Rewards) SumCounters(*child, user, sums);
  } else if (const auto* gain = dynamic_cast<const CounterReward*>(&reward)) {
    // GetLong gives the real amount, not the one to show, so a drawn amount is drawn here.
    const std::int64_t amount = gain->Amount->GetLong(user);
    const auto sum = std::ranges::find(sums, gain->Counter, &CounterValue::CounterId);
    if (sum != sums.end()) {
      sum->Value += amount;
    } else {
      sums.push_back({.CounterId = gain->Counter, .Value = amount});
    }
  }
}

// This checks no requirements. If `reward` is a RequirementReward, `requirementResult` says which of its two branches
// to list. Of those that are nested in it, this always lists the TrueReward.
void ListCounters(const Reward& reward, IUser& user, bool requirementResult, std::vector<CounterValue>& values) {
  if (const auto* composite = dynamic_cast<const CompositeReward*>(&reward)) {
    for (const RewardPointer& child : composite->Rewards) {
      ListCounters(*child, user, /*requirementResult=*/true, values);
    }
  } else if (const auto* change = dynamic_cast<const CounterChangeReward*>(&reward)) {
    // Nothing is summed, and the value of a part that sets a counter looks the same as that of a
    // part that adds to it.
    values.push_back({.CounterId = change->Counter, .Value = AmountToShow(*change->Amount, user)});
  } else if (const auto* branches = dynamic_cast<const RequirementReward*>(&reward)) {
    const RewardPointer& branch = requirementResult ? branches->TrueReward : branches->FalseReward;
    ListCounters(*branch, user, /*requirementResult=*/true, values);
  }
}

// The parts are plain pointers into the tree of the reward and own nothing, so they are valid only
// while that reward exists. Requirements and amounts are read from the user's present state; the
// effect that one part would have on a later one isn't taken into account.
void AddDueParts(const Reward& reward, IUser& user, std::vector<const Reward*>& parts) {
  const auto* const repeated = dynamic_cast<const RepeatedReward*>(&reward);
  const auto* const branches = dynamic_cast<const RequirementReward*>(&reward);
  if (const auto* composite = dynamic_cast<const CompositeReward*>(&reward)) {
    for (const RewardPointer& child : composite->Rewards) AddDueParts(*child, user, parts);
  } else if (branches && !branches->Requirement->IsDrawn()) {
    const bool isMet = branches->Requirement->IsMet(user);
    AddDueParts(isMet ? *branches->TrueReward : *branches->FalseReward, user, parts);
  } else if (repeated && !repeated->Amount->IsDrawn()) {
    // With an amount of 3 and a composite of two counters inside, this adds six pointers, each
    // counter three times. With 0 or less it adds none.
    for (std::int64_t i = repeated->Amount->GetLong(user); i > 0; --i) AddDueParts(*repeated->Reward, user, parts);
  } else if (!dynamic_cast<const EmptyReward*>(&reward)) {
    // Requirements and repetitions that depend on chance also end up here, because the branches
    // above leave them out.
    parts.push_back(&reward);
  }
}

}  // namespace

std::int64_t AmountToShow(const Amount& amount, IUser& user) {
  return amount.IsDrawn() ? AmountModifier().GetAmountValue(amount, user) : amount.GetLong(user);
}

std::vector<const Reward*> GetDueParts(const Reward& reward, IUser& user) {
  std::vector<const Reward*> parts;
  AddDueParts(reward, user, parts);
  return parts;
}

std::vector<CounterValue> GetCountersValues(const Reward& reward, IUser& user) {
  std::vector<CounterValue> sums;
  SumCounters(reward, user, sums);
  return sums;
}

std::int64_t GetCounterValue(const Reward& reward, std::string_view counter, IUser& user) {
  if (const auto* composite = dynamic_cast<const CompositeReward*>(&reward)) {
    std::int64_t sum = 0;
    for (const RewardPointer& child : composite->Rewards) sum += GetCounterValue(*child, counter, user);
    return sum;
  }
  if (const auto* gain = dynamic_cast<const CounterReward*>(&reward)) {
    return gain->Counter == counter ? AmountToShow(*gain->Amount, user) : 0;
  }
  // A requirement that depends on chance isn't checked, and its part counts as 0.
  const auto* const branches = dynamic_cast<const RequirementReward*>(&reward);
  if (branches && !branches->Requirement->IsDrawn()) {
    const bool isMet = branches->Requirement->IsMet(user);
    return GetCounterValue(isMet ? *branches->TrueReward : *branches->FalseReward, counter, user);
  }
  return 0;  // other kinds of rewards don't count
}

std::vector<CounterValue> GetCounterInfoFrom(const Reward& reward, IUser& user, bool requirementResult) {
  std::vector<CounterValue> values;
  ListCounters(reward, user, requirementResult, values);
  return values;
}

std::shared_ptr<const CompositeReward> TryGetCountersByFilter(const CompositeReward& reward,
                                                              std::span<const std::string_view> filter) {
  std::vector<RewardPointer> found;
  // Looks only at direct children, so counters in a nested composite or requirement aren't found.
  // The new reward shares the children with the old one.
  for (const RewardPointer& child : reward.Rewards) {
    const auto* const gain = dynamic_cast<const CounterReward*>(child.get());
    const bool isWanted = gain && std::ranges::find(filter, gain->Counter) != filter.end();
    if (isWanted) found.push_back(child);
  }
  return found.empty() ? nullptr : std::make_shared<CompositeReward>(std::move(found));
}

std::shared_ptr<const CompositeReward> TryGetFriendReferralCounters(const CompositeReward& reward) {
  static constexpr std::string_view counters[] = {"supply", "energy"};
  return TryGetCountersByFilter(reward, counters);
}

}  // namespace Zendrik::Shared
