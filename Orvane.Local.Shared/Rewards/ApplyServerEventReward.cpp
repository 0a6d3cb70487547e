#include "Orvane.Local.Shared/Rewards/ApplyServerEventReward.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// Applies the next of the numbered reports that the server has written for the player.
AwardResult ApplyServerEventReward::Award(IUser& user) const {
  ICounterData& nextReport = user.GetCounter(GetCounterId());
  AwardResult result = Apply(user, nextReport.Amount());
  nextReport.Add(1);
  return result;
}

}  // namespace Zendrik::Shared
