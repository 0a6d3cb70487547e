#pragma once

#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// Next isn't a time of day itself. It means the one that follows the current one.
enum class TimeOfDay { Next = -1, Morning, EarlyAfternoon, LateAfternoon, Evening, Night };

// After Night comes Morning. Throws an ArgumentRangeError for Next, and for numbers that aren't a time of day.
TimeOfDay GetNext(TimeOfDay timeOfDay);

struct EnvironmentData : CompositeData {
  static constexpr std::string_view NoWeather = "nothing";

  IntData TimeOfDayData{*this, "current_time_of_day", -1, 4};
  StringData CurrentWeatherId{*this, "current_weather_id"};

  TimeOfDay CurrentTimeOfDay() const { return TimeOfDay(TimeOfDayData.Value()); }
  void SetTimeOfDay(TimeOfDay timeOfDay);
  void SetWeatherId(std::string weatherId) { CurrentWeatherId.SetValue(std::move(weatherId)); }
};

}  // namespace Zendrik::Shared
