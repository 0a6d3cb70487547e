#pragma once

#include <string>

#include "Orvane.Local.Shared/Paths/EnvironmentData.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

struct SetTimeOfDayReward : Reward {
  struct Result : IAwardResult {
    explicit Result(Shared::TimeOfDay timeOfDay) : TimeOfDay(timeOfDay) {}
    Shared::TimeOfDay TimeOfDay;  // as the configuration says, so it may be Next
  };

  Shared::TimeOfDay TimeOfDay = Shared::TimeOfDay::Morning;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetTimeOfDayReward> fields);
};

// Changes the weather on the board to WeatherId, or to a random one if this is "random". If the current landscape can't
// have this weather now, the board gets no weather at all.
struct SetWeatherReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::string weatherId) : WeatherId(std::move(weatherId)) {}
    std::string WeatherId;  // the weather that there is now
  };

  std::string WeatherId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetWeatherReward> fields);
};

struct CurrentTimeOfDayRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(Shared::TimeOfDay current) : Current(current) {}
    Shared::TimeOfDay Current;
  };

  Shared::TimeOfDay TimeOfDay = Shared::TimeOfDay::Morning;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CurrentTimeOfDayRequirement> fields);
};

}  // namespace Zendrik::Shared
