#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

struct StatisticSnapshot {
  std::int64_t DamageDealt = 0;
  std::int64_t SupplyCollected = 0;
  double AvgRate = 0;

  bool operator==(const StatisticSnapshot&) const = default;
};

// What the player has done on the way to the next boss.
struct StageStatisticsData : CompositeData {
  IntData StandTiles{*this, "stand_tiles", 0, MaxInt};
  LongData RateSum{*this, "rate_sum", 0, MaxLong};
  LongData DamageDealt{*this, "damage_dealt", 0, MaxLong};
  LongData SupplyCollected{*this, "supply_collected", 0, MaxLong};

  // The average bet, to two decimals; not a number before the first stand.
  double AvgRate() const;
  StatisticSnapshot GetSnapshot() const { return {DamageDealt.Value(), SupplyCollected.Value(), AvgRate()}; }

  void TrackStand(std::int64_t rate);
  void TrackDamage(std::int64_t damage);
  void TrackSupply(std::int64_t collected);
  void Reset();
};

}  // namespace Zendrik::Shared
