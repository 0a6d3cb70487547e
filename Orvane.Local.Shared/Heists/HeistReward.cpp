#include "Orvane.Local.Shared/Heists/HeistReward.h"

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Heists/HeistDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// Decides by chance how the heist will go.
AwardResult HeistReward::Award(IUser& user) const {
  const HeistDescription& description = user.Metadata().Heists.Get(HeistId);
  const std::int64_t clicks = description.Clicks->GetLong(user);  // how many lockers the player opens until three match
  const double drawn = user.GetRandom(description.DevastationRandom).GetValue01();
  const double probability = description.DevastationProbability->GetDouble(user);
  const bool devastated = drawn < probability;  // if so, the victim loses twice as much

  HeistData& heist = user.HeistData();
  heist.Description.SetValue(&description);
  heist.Clicks.SetValue(clicks);
  heist.Devastated.SetValue(devastated);
  return std::make_unique<Result>(description, clicks, devastated);
}

void HeistReward::DeclareFields(Fields<HeistReward> fields) {
  fields("counter", &HeistReward::HeistId);
}

}  // namespace Zendrik::Shared
