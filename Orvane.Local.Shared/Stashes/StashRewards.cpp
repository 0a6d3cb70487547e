/*
 * Moves, adds and sets counter amounts when rewards are awarded to a player or a stash. Award
 * changes the state directly and returns a result for the caller. Because a stash is an IUser too,
 * StashReward can pass one on to its inner reward, and the same code then works on the stash's
 * counters. Where a result reports a change, the old value has to be read before the counter is
 * written.
 */
#include "Orvane.Local.Shared/Stashes/StashRewards.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>

#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Stashes/StashData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// The mine gathers supply in a stash until the player collects it.
AwardResult ClaimStashReward::Award(IUser& user) const {
  // This refers to the live counter, so its amount has to be read before it is set to 0 below.
  // With 30 in the stash, the copy gets 30, the player is given 30, and the stash ends at 0.
  ICounterData& mined = user.GetStash(StashId).GetCounter("supply");
  auto result = std::make_unique<Result>();
  // The result contains a copy of the stash's counter, because the counter itself is emptied below.
  result->Supply = std::make_unique<LongCounterData>(user, mined.Description);
  result->Supply->SetAmount(mined.Amount());

  user.GetCounter("supply").Add(mined.Amount());
  // This is what left the stash, even if the player's upper limit let less of it arrive.
  result->SupplyCounterAmount = mined.Amount();  // the same as in the copy, for those who only need the number
  mined.SetAmount(0);
  return result;
}

void ClaimStashReward::DeclareFields(Fields<ClaimStashReward> fields) {
  fields("stash_id", &ClaimStashReward::StashId);
}

AwardResult LimitedCounterReward::Award(IUser& user) const {
  ICounterData& counter = user.GetCounter(ChangeCounterId);
  // The kind of the counter, not that of the amounts, decides whether the calculation keeps
  // fractions.
  if (auto* const fractional = dynamic_cast<DoubleCounterData*>(&counter)) {
    const double add = AddAmount->GetDouble(user);
    const double limit = MaxValueAmount->GetDouble(user);
    // Amount() leaves out the fraction. So a counter of 9.5 may still get 1 if the limit is 10, and ends at 10.5. This
    // is known, and stays as it is.
    const double room = limit - static_cast<double>(counter.Amount());
    const double was = counter.DoubleAmount();
    fractional->SetDoubleAmount(std::min(add, room) + was);
    return std::make_unique<CounterReward::Result::Double>(counter.Description, was, counter.DoubleAmount());
  }

  // Both amounts are worked out before the counter changes, since they may depend on it.
  const std::int64_t add = AddAmount->GetLong(user);
  const std::int64_t limit = MaxValueAmount->GetLong(user);
  const std::int64_t room = limit - counter.Amount();
  const std::int64_t was = counter.Amount();
  // With a limit of 10 and 5 to add, a counter of 8 has room for 2 and ends at 10. At 12, the room
  // is -2, which is less than 5, so the counter goes down to 10.
  counter.Add(std::min(add, room));
  return std::make_unique<CounterReward::Result::Long>(counter.Description, was, counter.Amount());
}

void LimitedCounterReward::DeclareFields(Fields<LimitedCounterReward> fields) {
  fields("change_counter_id", &LimitedCounterReward::ChangeCounterId);
  fields("reward_amount", &LimitedCounterReward::AddAmount);
  fields("max_value", &LimitedCounterReward::MaxValueAmount);
}

AwardResult ProbabilityRewardAmountReward::Award(IUser& user) const {
  RandomData& random = user.GetRandom(Random);
  const double probability = Probability->GetDouble(user);
  // A probability above 1 is a mistake, such as 40 instead of 0.4, and gives nothing. No random number is drawn then.
  const bool isPossible = probability > 0 && probability <= 1;
  // With a probability of 0.25, a drawn 0.2 wins, but 0.25 doesn't.
  const bool isLucky = isPossible && probability > static_cast<double>(random.GetValue01());
  if (isLucky) return Reward->Award(user);
  return Result::Instance();
}

void ProbabilityRewardAmountReward::CollectInfluences(IUser& user, Influences& influences) const {
  Reward->CollectInfluences(user, influences);
}

void ProbabilityRewardAmountReward::DeclareFields(Fields<ProbabilityRewardAmountReward> fields) {
  fields("random", &ProbabilityRewardAmountReward::Random);
  fields("probability", &ProbabilityRewardAmountReward::Probability);
  fields("reward", &ProbabilityRewardAmountReward::Reward);
}

AwardResult SetStashCounterFromUserReward::Award(IUser& user) const {
  ICounterData& counter = user.GetStash(StashId).GetCounter(CounterId);
  if (auto* const fractional = dynamic_cast<DoubleCounterData*>(&counter)) {
    const double was = counter.DoubleAmount();
    fractional->SetDoubleAmount(Amount->GetDouble(user));
    return std::make_unique<CounterSetReward::Result::Double>(counter.Description, was, counter.DoubleAmount());
  }

  // The old amount is kept for the result, since SetAmount replaces it.
  const std::int64_t was = counter.Amount();
  counter.SetAmount(Amount->GetLong(user));
  return std::make_unique<CounterSetReward::Result::Long>(counter.Description, was, counter.Amount());
}

void SetStashCounterFromUserReward::DeclareFields(Fields<SetStashCounterFromUserReward> fields) {
  fields("stash_id", &SetStashCounterFromUserReward::StashId);
  fields("counter_id", &SetStashCounterFromUserReward::CounterId);
  fields("amount", &SetStashCounterFromUserReward::Amount);
}

AwardResult StashReward::Award(IUser& user) const {
  // The inner reward takes the stash for its user, so counters named in its amounts are the
  // stash's too, unlike in SetStashCounterFromUserReward.
  return Reward->Award(user.GetStash(StashId));
}

void StashReward::DeclareFields(Fields<StashReward> fields) {
  fields("stash_id", &StashReward::StashId);
  fields("reward", &StashReward::Reward);
}

AwardResult SyncStashCountersReward::Award(IUser& user) const {
  StashData& stash = user.GetStash(StashId);
  // The player's amount replaces the one in the stash and isn't added to it, so an id that is
  // listed twice ends with the same amount.
  for (const std::string& id : CounterIds) stash.GetCounter(id).SetAmount(user.GetCounter(id).Amount());
  return Result::Instance();
}

void SyncStashCountersReward::DeclareFields(Fields<SyncStashCountersReward> fields) {
  // This key is spelled "stashId", while the other rewards here use "stash_id", and the
  // configuration has to match it.
  fields("stashId", &SyncStashCountersReward::StashId);
  fields("counters", &SyncStashCountersReward::CounterIds);
}

}  // namespace Zendrik::Shared
