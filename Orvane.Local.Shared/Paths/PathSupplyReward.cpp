#include "Orvane.Local.Shared/Paths/PathSupplyReward.h"

#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// Only counts the supplies that the player has really got.
AwardResult PathSupplyReward::Award(IUser& user) const {
  StageStatisticsData& statistics = user.CurrentPath().StageStatisticsData;
  AwardResult result = CounterReward::Award(user);
  const std::int64_t collected = static_cast<const Result&>(*result).GetLongDiff();
  statistics.TrackSupply(collected);
  return result;
}

}  // namespace Zendrik::Shared
