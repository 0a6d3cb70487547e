#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// What is left of one reward in the basket of a cumulative-choice card.
struct CumulativeChoiceChanceRewardWeightAmount final : WholeAmount {
  std::string ChanceId;
  std::int32_t RewardIndex = 0;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CumulativeChoiceChanceRewardWeightAmount> fields);
};

}  // namespace Zendrik::Shared
