/*
 * Both converters pick a unit by the size of the duration, cut the count down to whole units and
 * take the wording from a translated term.
 */
#include "Zendrik.Scripts/Common/Texts/TimeLocalization.h"

#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Zendrik::Game {

std::string ConvertSecondsToLocalizedTimeAbbreviation(double seconds) {
  constexpr double minute = 60, hour = 60 * minute, day = 24 * hour;
  const auto countOf = [&](double unit, std::string_view term) {
    // The number stands directly before the term: 90000 seconds / 86400 is about 1.04, which gives
    // 1 and the text of "metric_days".
    return std::to_string(Framework::ToInteger<std::int64_t>(seconds / unit)) + Engine::Localization::Translate(term);
  };
  if (seconds >= day) return countOf(day, "metric_days");
  if (seconds >= hour) return countOf(hour, "metric_hours");
  if (seconds >= minute) return countOf(minute, "metric_minutes");
  return countOf(1, "metric_seconds");
}

std::string ConvertToTimeAgoShortTextFromMilliseconds(std::int64_t then, std::int64_t now) {
  constexpr std::int64_t minute = 60'000, hour = 60 * minute, day = 24 * hour;
  const std::int64_t elapsed = std::max(now - then, minute);  // never "0m ago"
  // A limit still belongs to the smaller unit: exactly 3,600,000 ms gives 60 minutes, and one
  // millisecond more gives 1 hour.
  if (elapsed <= hour) return GetLocalizedTime("widget_raid_heist_minutes_ago", elapsed / minute);
  if (elapsed <= day) return GetLocalizedTime("widget_raid_heist_hours_ago", elapsed / hour);
  return GetLocalizedTime("widget_raid_heist_day_ago", elapsed / day);
}

std::string GetLocalizedTime(std::string_view key, std::int64_t time) {
  // Without its key, the whole "ago" text is empty too.
  if (!Engine::Localization::HasTerm(key)) return "";
  return Engine::Localization::Translate(key, {{"TIME", std::to_string(time)}});
}

}  // namespace Zendrik::Game
