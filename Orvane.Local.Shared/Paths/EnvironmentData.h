#pragma once

#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// Next only asks for the one after the current.
enum class TimeOfDay { Next = -1, Morning, EarlyAfternoon, LateAfternoon, Evening, Night };

// Round the clock. Anything but the five times throws an ArgumentRangeError.
TimeOfDay GetNext(TimeOfDay timeOfDay);

// The light and the weather over the board.
struct EnvironmentData : CompositeData {
  static constexpr std::string_view NoWeather = "nothing";

  IntData TimeOfDayData{*this, "current_time_of_day", -1, 4};
  StringData CurrentWeatherId{*this, "current_weather_id"};

  TimeOfDay CurrentTimeOfDay() const { return TimeOfDay(TimeOfDayData.Value()); }
  void SetTimeOfDay(TimeOfDay timeOfDay);
  void SetWeatherId(std::string weatherId) { CurrentWeatherId.SetValue(std::move(weatherId)); }
};

}  // namespace Zendrik::Shared
