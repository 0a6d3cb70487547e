#include "Orvane.Local.Shared/Raids/RaidRewards.h"

#include <fmt/format.h>

#include <cstdint>
#include <memory>
#include <optional>

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

AwardResult ApplyRaidReward::Award(IUser& user) const {
  const RaidData& raid = user.ReadOnly().Raid;
  const RaidDescription* description = raid.Description.Value();
  const std::optional<bool> success = raid.Result.Value();
  if (!description || !success) throw Framework::InvalidOperationError("The raid has no result");
  const Nesting nesting(*description);
  return std::make_unique<Result>(*success,
                                  (*success ? description->TrueReward : description->FalseReward)->Award(user));
}

AwardResult ApplyRaidedReward::Apply(IUser& user, std::int64_t index) const {
  RaidedEventData* report = user.ReadOnly().RaidedEvents.TryGetEvent(index);
  if (!report) return std::make_unique<Result>(index, false);
  const RaidChestDescription* chest = report->Chest.Value();
  if (!chest) throw Framework::InvalidOperationError(fmt::format("The raid {} names no chest", index));

  ICounterData& mines = user.GetCounter("mine");
  BuildingDamageData& damage = user.RaidChestsDamage();
  if (mines.Amount() > 0) {
    mines.Add(-1);
  } else if (const auto hit = TryGetBuildingDataForDamage(user)) {
    damage.Damage(hit->Builder, hit->Group, *chest, report->Attacker);
    report->HasBuilderDamage.SetValue(true);
    return std::make_unique<Result>(index, true);
  }
  damage.Chests[*chest].Exploded.SetValue(true);
  return std::make_unique<Result>(index, false);
}

}  // namespace Zendrik::Shared
