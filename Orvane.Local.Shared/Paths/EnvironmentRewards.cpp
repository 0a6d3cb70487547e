/*
 * Applies configured changes to the time of day and the weather of the user's current path, and
 * checks that time against a required one. The rewards write to the path's EnvironmentData and
 * return a result for the caller. The requirement reads the same data and also reports it as an
 * influence.
 */
#include "Orvane.Local.Shared/Paths/EnvironmentRewards.h"

#include <algorithm>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult SetTimeOfDayReward::Award(IUser& user) const {
  user.CurrentPath().EnvironmentData.SetTimeOfDay(TimeOfDay);
  return std::make_unique<Result>(TimeOfDay);
}

void SetTimeOfDayReward::DeclareFields(Fields<SetTimeOfDayReward> fields) {
  fields("time_of_day", &SetTimeOfDayReward::TimeOfDay, Shared::TimeOfDay::Morning);
}

AwardResult SetWeatherReward::Award(IUser& user) const {
  const BiomeDescription& biome = user.Metadata().Biomes.Get(user.CurrentPath().Path().Biome);
  const auto& variants = biome.WeatherVariants;  // the weather that this landscape can have
  std::string weather(EnvironmentData::NoWeather);
  if (WeatherId == "random") {
    // The draw may give null, and then NoWeather stays in place.
    const auto* const drawn = user.GetRandom("weather").RandomElementByWeight(variants, user);
    if (drawn) weather = drawn->Value;
  } else {
    const auto found = std::ranges::find(variants, WeatherId, &RequirementRandomEntry<std::string>::Value);
    // The comparison with end() must come first, because `found` can't be dereferenced if no
    // variant has this id.
    const bool isPossible = found != variants.end() && found->Requirement->IsMet(user);
    if (isPossible) weather = WeatherId;
  }
  user.CurrentPath().EnvironmentData.SetWeatherId(weather);
  // The text is moved only here, because the line above still needs it.
  return std::make_unique<Result>(std::move(weather));
}

void SetWeatherReward::DeclareFields(Fields<SetWeatherReward> fields) {
  fields("weather_id", &SetWeatherReward::WeatherId);
}

RequirementResult CurrentTimeOfDayRequirement::Check(IUser& user) const {
  // The member TimeOfDay hides the enum of the same name, so the type needs Shared:: in front.
  const Shared::TimeOfDay current = user.CurrentPath().EnvironmentData.CurrentTimeOfDay();
  // With Evening stored and Night required, the result carries Evening.
  if (current == TimeOfDay) return {};
  return std::make_unique<CheckLeft>(current);
}

void CurrentTimeOfDayRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.CurrentPath().EnvironmentData);
}

void CurrentTimeOfDayRequirement::DeclareFields(Fields<CurrentTimeOfDayRequirement> fields) {
  fields("time_of_day", &CurrentTimeOfDayRequirement::TimeOfDay, Shared::TimeOfDay::Morning);
}

}  // namespace Zendrik::Shared
