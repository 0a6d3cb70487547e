/*
 * Ties the keys that amounts have in the configuration to the classes that work them out, which
 * come from many modules. Through this list {"add": ["rate", 4]} is read as an AddAmount. Abstract
 * bases such as PairAmount and ChoosingAmount have no entry, since no object can be of such a type
 * alone. Formulas in code, such as AmountPointer("rate") - 1, create their objects directly and
 * don't need the list.
 */
#include "Orvane.Local.Shared/Albums/AlbumAmounts.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Amounts/OperatorAmounts.h"
#include "Orvane.Local.Shared/Base/BaseAmounts.h"
#include "Orvane.Local.Shared/ChanceCards/RewardWeightAmount.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Equipment/EquipmentCollectionIndexAmount.h"
#include "Orvane.Local.Shared/Opponents/OpponentAmounts.h"
#include "Orvane.Local.Shared/PathGenerator/BlackboardCounters.h"
#include "Orvane.Local.Shared/Paths/PathProgress.h"
#include "Orvane.Local.Shared/Paths/ProgressAmounts.h"
#include "Orvane.Local.Shared/Purchases/OfferAmounts.h"
#include "Orvane.Local.Shared/Randoms/RandomAmounts.h"
#include "Orvane.Local.Shared/Schedules/ScheduleAmounts.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"
#include "Orvane.Local.Shared/Stats/UpgradeAmounts.h"
#include "Orvane.Local.Shared/Tiles/DiceStepAmount.h"
#include "Orvane.Local.Shared/Time/TimeAmounts.h"
#include "Orvane.Local.Shared/Users/ServerAmounts.h"

namespace Zendrik::Shared {

// The compiled configuration stores the position in this list, so a new kind goes to the end.
void Amount::DeclareVariants(Variants<AmountPointer> variants) {
  // Removing or inserting a kind shifts all that follow. With a new kind between "add" and "sub",
  // a position stored for "mul" would give a SubAmount.
  variants.Add<CounterAmount>("counter");
  variants.Add<BlackboardAmount>("blackboard_counter");
  variants.Add<BuildingGradeAmount>("building_grade");
  variants.Add<AddAmount>("add");
  variants.Add<SubAmount>("sub");
  variants.Add<MulAmount>("mul");
  variants.Add<DivAmount>("div");
  variants.Add<RemainderAmount>("rem");
  // Amount::IsPrimitive and ConstantAsDouble know just these two constant types. A third one would
  // have to be added there too, or formulas would not be folded.
  variants.Add<LongPrimitiveAmount>("long");
  variants.Add<DoublePrimitiveAmount>("double");
  variants.Add<NowAmount>("now");
  variants.Add<RaidUserCounterAmount>("raid_user");
  variants.Add<PvpOpponentIndexAmount>("pvp_opponent_index");
  variants.Add<RaidOpponentIndexAmount>("raid_opponent_index");
  variants.Add<HeistOpponentIndexAmount>("heist_opponent_index");
  variants.Add<HeistedAmount>("heisted");
  variants.Add<RaidedAmount>("raided");
  variants.Add<PvpCombatResultsAmount>("pvp_combat_results");
  // A kind that draws by itself must say so in IsDrawn. The default asks only the children, and
  // AmountModifier calls GetDouble on whatever claims not to draw, which would move the player's
  // random numbers on.
  variants.Add<RandomRangeAmount>("range");
  variants.Add<RandomWeightAmount>("weight");
  variants.Add<RandomAmountWeightAmount>("amount_weight");
  variants.Add<CeilingAmount>("ceiling");
  variants.Add<CollectionItemAmount>("collection_item");
  variants.Add<MinCollectionItemAmount>("min_collection_item");
  variants.Add<MidnightTodayAmount>("midnight_today");
  variants.Add<LastDayResetSkipAmount>("last_day_reset_skip");
  // This counts whole days: the tests expect 19675 at 1'700'000'000'000 ms, which is 19675.9 days
  // of 86'400'000 ms.
  variants.Add<CurrentDayAmount>("current_day_reset_skip");
  // The counter has to be one that recovers: the tests expect a cast error for "rate", a default
  // counter.
  variants.Add<RecoveryCounterTsAmount>("recovery_ts");
  variants.Add<RecoveryEndTimeAmount>("recovery_end_time");
  variants.Add<RequirementAmount>("requirement");
  variants.Add<MinAmount>("min_amount");
  variants.Add<MaxAmount>("max_amount");
  // Despite its key, this works with any selector, and throws if the index has no value.
  variants.Add<SelectorAmount>("selector_long_afk");
  variants.Add<PathsPassedAmount>("paths_passed");
  variants.Add<PathIndexAmount>("paths_passed", "path_index");
  variants.Add<DynamicResourceRangeValueAmount>("dynamic_range_value");
  variants.Add<RandomTileWeightRangeAmount>("random_tile_weight_range_amount");
  variants.Add<ScheduleNextTsAmount>("schedule_next_ts");
  variants.Add<FirstScheduleNextTsAmount>("first_schedule_next_ts");
  variants.Add<StatisticAmount>("statistic");
  variants.Add<OfferCollectionIndexAmount>("offer_collection_index");
  variants.Add<OfferBoughtAmount>("offer_bought");
  variants.Add<StatAmount>("stat");
  variants.Add<BuilderStatAmount>("builder_stat");
  variants.Add<EquipmentStatAmount>("equipment_stat");
  variants.Add<CumulativeChoiceChanceRewardWeightAmount>("cumulative_choice_chance_reward_weight");
  variants.Add<StageAvgRateAmount>("stage_avg_rate");
  variants.Add<EquipmentCollectionIndexAmount>("equipment_collection_index");
  variants.Add<BuilderRepairAmount>("builder_repair_amount");
  variants.Add<BuilderMaxQuantityAmount>("builder_max_quantity_amount");
  variants.Add<CurrentStageAmount>("current_stage");
}

}  // namespace Zendrik::Shared
