/*
 * Gives rewards that depend on chance. Each award first draws from the player's random stream,
 * then passes control to the reward that was drawn and wraps its result. That reward may draw from
 * the same stream, so this order has to stay the same on client and server.
 */
#include "Orvane.Local.Shared/Randoms/RandomRewards.h"

#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult ProbabilityReward::Award(IUser& user) const {
  // The draw moves the seed whether it succeeds or not. With a probability of 0.4, a draw of 0.3
  // succeeds and 0.7 fails; 0 never succeeds.
  const bool success = user.GetRandom(Random).GetValue01() < Probability;
  const RewardPointer& reward = success ? Reward : Empty();
  return std::make_unique<Result>(success, reward->Award(user));
}

void ProbabilityReward::DeclareFields(Fields<ProbabilityReward> fields) {
  fields("random", &ProbabilityReward::Random);
  fields("probability", &ProbabilityReward::Probability, 0);
  fields("reward", &ProbabilityReward::Reward);
}

template <class Entry>
AwardResult WeightedReward<Entry>::Award(IUser& user) const {
  RandomData& random = user.GetRandom(Random);
  const Entry* chosen;
  if constexpr (std::is_same_v<Entry, RandomEntry<RewardPointer>>) {
    chosen = random.RandomElementByWeight(Rewards);  // the weights are fixed numbers
  } else if constexpr (std::is_same_v<Entry, RandomEntryWeight<RewardPointer>>) {
    chosen = random.RandomElementAmountByWeight(Rewards, user);  // the weights depend on the player
  } else {
    // Throws an error if the list has entries but the player meets none of their requirements.
    chosen = random.RandomElementByWeight(Rewards, user);  // only rewards whose requirement is met can be drawn
  }
  // An empty list gives a result without an inner one, and so do fixed weights of which none is
  // above 0.
  return std::make_unique<Result>(chosen ? chosen->Value->Award(user) : nullptr);
}

template <class Entry>
void WeightedReward<Entry>::CollectInfluences(IUser& user, Influences& influences) const {
  for (const Entry& entry : Rewards) {
    entry.Value->CollectInfluences(user, influences);
    // Only RequirementRandomEntry has this member. A change in it can alter which rewards can be
    // drawn.
    if constexpr (requires { entry.Requirement; }) entry.Requirement->CollectInfluences(user, influences);
  }
}

template <class Entry>
void WeightedReward<Entry>::ForEachChild(FunctionRef<void(const Reward&)> visit) const {
  for (const Entry& entry : Rewards) visit(*entry.Value);
}

template <class Entry>
void WeightedReward<Entry>::DeclareFields(Fields<WeightedReward> fields) {
  fields("random", &WeightedReward::Random);
  fields("rewards", &WeightedReward::Rewards);
}

template struct WeightedReward<RandomEntry<RewardPointer>>;
template struct WeightedReward<RandomEntryWeight<RewardPointer>>;
template struct WeightedReward<RequirementRandomEntry<RewardPointer>>;

}  // namespace Zendrik::Shared
