#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// A copy of the StageStatisticsData, which begin again at 0 after each boss.
struct StatisticSnapshot {
  std::int64_t DamageDealt = 0;
  std::int64_t SupplyCollected = 0;
  double AvgRate = 0;

  bool operator==(const StatisticSnapshot&) const = default;
};

// What the player has done since the last boss.
struct StageStatisticsData : CompositeData {
  IntData StandTiles{*this, "stand_tiles", 0, MaxInt};  // on how many tiles the player has stopped
  LongData RateSum{*this, "rate_sum", 0, MaxLong};      // the sum of the player's bets there
  LongData DamageDealt{*this, "damage_dealt", 0, MaxLong};
  LongData SupplyCollected{*this, "supply_collected", 0, MaxLong};

  // Rounded to two decimals, or NaN if the player hasn't stopped on a tile yet.
  double AvgRate() const;
  StatisticSnapshot GetSnapshot() const { return {DamageDealt.Value(), SupplyCollected.Value(), AvgRate()}; }

  // Counts a tile on which the player has stopped. `rate` is their bet.
  void TrackStand(std::int64_t rate);
  void TrackDamage(std::int64_t damage);
  void TrackSupply(std::int64_t collected);
  void Reset();
};

}  // namespace Zendrik::Shared
