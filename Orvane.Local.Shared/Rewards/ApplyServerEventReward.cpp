#include "Orvane.Local.Shared/Rewards/ApplyServerEventReward.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult ApplyServerEventReward::Award(IUser& user) const {
  ICounterData& applied = user.GetCounter(GetCounterId());
  AwardResult result = Apply(user, applied.Amount());
  applied.Add(1);
  return result;
}

}  // namespace Zendrik::Shared
