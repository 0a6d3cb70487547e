#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

// How often the player has picked a certain prize of a card with several picks. The configuration can use this to make
// the prize rarer with each time. Once no prize can be drawn any more, all begin at 0 again.
struct CumulativeChoiceChanceRewardWeightAmount final : WholeAmount {
  std::string ChanceId;
  std::int32_t RewardIndex = 0;

  std::int64_t GetLong(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CumulativeChoiceChanceRewardWeightAmount> fields);
};

}  // namespace Zendrik::Shared
