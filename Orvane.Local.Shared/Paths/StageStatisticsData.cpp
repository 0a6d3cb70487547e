#include "Orvane.Local.Shared/Paths/StageStatisticsData.h"

#include <algorithm>
#include <cmath>

namespace Zendrik::Shared {
namespace {

// The total never falls below 0, because a negative number couldn't be saved.
void AddToTotal(LongData& total, std::int64_t amount) {
  total.SetValue(std::max<std::int64_t>(0, total.Value() + amount));
}

}  // namespace

double StageStatisticsData::AvgRate() const {
  const double average = static_cast<double>(RateSum.Value()) / StandTiles.Value();  // NaN if there are no tiles yet
  return std::round(average * 100) / 100;
}

void StageStatisticsData::TrackStand(std::int64_t rate) {
  AddToTotal(RateSum, rate);
  StandTiles.SetValue(StandTiles.Value() + 1);
}

void StageStatisticsData::TrackDamage(std::int64_t damage) {
  AddToTotal(DamageDealt, damage);
}

void StageStatisticsData::TrackSupply(std::int64_t collected) {
  AddToTotal(SupplyCollected, collected);
}

void StageStatisticsData::Reset() {
  RateSum.SetValue(0);
  StandTiles.SetValue(0);
  DamageDealt.SetValue(0);
  SupplyCollected.SetValue(0);
}

}  // namespace Zendrik::Shared
