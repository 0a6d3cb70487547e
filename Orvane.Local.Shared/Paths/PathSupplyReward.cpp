#include "Orvane.Local.Shared/Paths/PathSupplyReward.h"

#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult PathSupplyReward::Award(IUser& user) const {
  StageStatisticsData& statistics = user.CurrentPath().StageStatisticsData;
  AwardResult result = CounterReward::Award(user);
  statistics.TrackSupply(static_cast<const Result&>(*result).GetLongDiff());
  return result;
}

}  // namespace Zendrik::Shared
