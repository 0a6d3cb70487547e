#include "Orvane.Local.Shared/Rewards/CompleteTutorialReward.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult CompleteTutorialReward::Award(IUser& user) const {
  // With 0, the server chooses whom the player raids and robs. Other values choose easy opponents.
  user.GetCounter("raid_opponent_selector").SetAmount(0);
  user.GetCounter("heist_opponent_selector").SetAmount(0);
  user.GetCounter("tutorial_end_ts").SetAmount(user.Time().Now());
  return Result::Instance();
}

}  // namespace Zendrik::Shared
