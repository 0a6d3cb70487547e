#include "Zendrik.Scripts/Common/Texts/TimeLocalization.h"

#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Zendrik::Game {

std::string ConvertSecondsToLocalizedTimeAbbreviation(double seconds) {
  const auto in = [&](double unit, std::string_view term) {
    return std::to_string(Framework::ToInteger<std::int64_t>(seconds / unit)) + Engine::Localization::Translate(term);
  };
  if (seconds >= 86400) return in(86400, "metric_days");
  if (seconds >= 3600) return in(3600, "metric_hours");
  return seconds >= 60 ? in(60, "metric_minutes") : in(1, "metric_seconds");
}

std::string ConvertToTimeAgoShortTextFromMilliseconds(std::int64_t then, std::int64_t now) {
  constexpr std::int64_t minute = 60'000, hour = 60 * minute, day = 24 * hour;
  const std::int64_t elapsed = std::max(now - then, minute);
  if (elapsed <= hour) return GetLocalizedTime("widget_raid_heist_minutes_ago", elapsed / minute);
  if (elapsed <= day) return GetLocalizedTime("widget_raid_heist_hours_ago", elapsed / hour);
  return GetLocalizedTime("widget_raid_heist_day_ago", elapsed / day);
}

std::string GetLocalizedTime(std::string_view key, std::int64_t time) {
  return Engine::Localization::HasTerm(key) ? Engine::Localization::Translate(key, {{"TIME", std::to_string(time)}})
                                            : "";
}

}  // namespace Zendrik::Game
