#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Randoms/RandomRewards.h"
#include "Orvane.Local.Shared/Rewards/CompleteTutorialReward.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"

namespace Zendrik::Shared {

// The file stores the position in this list, so a new kind goes to the end.
void Reward::DeclareVariants(Variants<RewardPointer> variants) {
  variants.Add<CompositeReward>("composite");
  variants.Add<CounterReward>("counter");
  variants.Add<CounterSetReward>("counter_set");
  variants.Add<EmptyReward>("empty");
  variants.Add<ProbabilityReward>("probability");
  variants.Add<RandomWeightReward>("weight");
  variants.Add<RandomAmountWeightReward>("amount_weight");
  variants.Add<RequirementRandomWeightReward>("weight_requirement");
  variants.Add<RequirementReward>("requirement");
  variants.Add<RepeatedReward>("repeated_reward");
  variants.Add<CompleteTutorialReward>("complete_tutorial");
  variants.Add<SelectorReward>("selector_reward");
  variants.Add<ResetRecoveryCounterTsReward>("reset_recovery_ts");
  variants.Add<BitCounterReward>("bit_counter_reward");
}

}  // namespace Zendrik::Shared
