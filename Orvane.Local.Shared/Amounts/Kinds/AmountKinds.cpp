#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/PathGenerator/BlackboardCounters.h"
#include "Orvane.Local.Shared/Paths/PathProgress.h"
#include "Orvane.Local.Shared/Randoms/RandomAmounts.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"
#include "Orvane.Local.Shared/Tiles/DiceStepAmount.h"
#include "Orvane.Local.Shared/Time/TimeAmounts.h"

namespace Zendrik::Shared {

// The file stores the position in this list, so a new kind goes to the end.
void Amount::DeclareVariants(Variants<AmountPointer> variants) {
  variants.Add<CounterAmount>("counter");
  variants.Add<BlackboardAmount>("blackboard_counter");
  variants.Add<AddAmount>("add");
  variants.Add<SubAmount>("sub");
  variants.Add<MulAmount>("mul");
  variants.Add<DivAmount>("div");
  variants.Add<RemainderAmount>("rem");
  variants.Add<LongPrimitiveAmount>("long");
  variants.Add<DoublePrimitiveAmount>("double");
  variants.Add<NowAmount>("now");
  variants.Add<RandomRangeAmount>("range");
  variants.Add<RandomWeightAmount>("weight");
  variants.Add<RandomAmountWeightAmount>("amount_weight");
  variants.Add<CeilingAmount>("ceiling");
  variants.Add<MidnightTodayAmount>("midnight_today");
  variants.Add<LastDayResetSkipAmount>("last_day_reset_skip");
  variants.Add<CurrentDayAmount>("current_day_reset_skip");
  variants.Add<RecoveryCounterTsAmount>("recovery_ts");
  variants.Add<RecoveryEndTimeAmount>("recovery_end_time");
  variants.Add<RequirementAmount>("requirement");
  variants.Add<MinAmount>("min_amount");
  variants.Add<MaxAmount>("max_amount");
  variants.Add<SelectorAmount>("selector_long_afk");
  variants.Add<PathIndexAmount>("paths_passed", "path_index");
  variants.Add<RandomTileWeightRangeAmount>("random_tile_weight_range_amount");
  variants.Add<StatAmount>("stat");
}

}  // namespace Zendrik::Shared
