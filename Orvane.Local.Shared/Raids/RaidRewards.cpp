#include "Orvane.Local.Shared/Raids/RaidRewards.h"

#include <cstdint>
#include <memory>
#include <optional>

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

AwardResult ApplyRaidReward::Award(IUser& user) const {
  const RaidData& raid = user.ReadOnly().Raid;
  const RaidDescription* const description = raid.Description.Value();
  const std::optional<bool> hasSucceeded = raid.Result.Value();
  if (!description || !hasSucceeded) throw Framework::InvalidOperationError("The raid has no result");

  const Nesting nesting(*description);  // throws an error if the rewards of raids lead to each other in a circle
  const RewardPointer& reward = *hasSucceeded ? description->TrueReward : description->FalseReward;
  return std::make_unique<Result>(*hasSucceeded, reward->Award(user));
}

// Somebody has raided one of the player's chests. `index` is the number of the server's report on this raid.
AwardResult ApplyRaidedReward::Apply(IUser& user, std::int64_t index) const {
  // The server has written this report. The client may change it here, although it is in ReadOnly(), because the server
  // runs this function too, and makes the same changes.
  RaidedEventData* const report = user.ReadOnly().RaidedEvents.TryGetEvent(index);
  const RaidChestDescription* const chest = report ? report->Chest.Value() : nullptr;
  if (!chest) return std::make_unique<Result>(index, /*success=*/false);  // later raids must not wait for this one

  ICounterData& mines = user.GetCounter("mine");
  BuildingDamageData& damage = user.RaidChestsDamage();
  if (mines.Amount() > 0) {
    mines.Add(-1);  // a mine stops the raid, and is used up
  } else if (const auto stage = TryGetBuildingDataForDamage(user)) {
    // The player sees the damage to the chest in this stage of the base.
    damage.Damage(stage->Builder, stage->Group, *chest, report->Attacker);
    report->HasBuilderDamage.SetValue(true);
    return std::make_unique<Result>(index, /*success=*/true);  // of the raider
  }

  // The raid has failed. Usually, the raider has set off a mine at the chest, which is now black with soot. It looks
  // the same if the player hasn't finished any stage of a base yet, so that there is nothing to damage.
  damage.Chests[*chest].Exploded.SetValue(true);
  return std::make_unique<Result>(index, /*success=*/false);
}

}  // namespace Zendrik::Shared
