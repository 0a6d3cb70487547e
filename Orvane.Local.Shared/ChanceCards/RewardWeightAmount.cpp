/*
 * Lets a prize's weight depend on how often it was picked, by reading the count from the card's
 * RewardsBasket.
 */
#include "Orvane.Local.Shared/ChanceCards/RewardWeightAmount.h"

#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::int64_t CumulativeChoiceChanceRewardWeightAmount::GetLong(IUser& user) const {
  // RewardsBasket must have been filled by Init. Activate and MakeSelection both call it, the
  // latter before TryReset evaluates the weights.
  return user.GetChanceCard<CumulativeChoiceChanceCardData>(ChanceId).GetRewardSelectionAmount(RewardIndex);
}

void CumulativeChoiceChanceRewardWeightAmount::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetChanceCard(ChanceId));
}

void CumulativeChoiceChanceRewardWeightAmount::DeclareFields(Fields<CumulativeChoiceChanceRewardWeightAmount> fields) {
  fields("chance_id", &CumulativeChoiceChanceRewardWeightAmount::ChanceId);
  fields("reward_index", &CumulativeChoiceChanceRewardWeightAmount::RewardIndex, 0);
}

}  // namespace Zendrik::Shared
