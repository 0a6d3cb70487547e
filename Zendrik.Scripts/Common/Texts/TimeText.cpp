#include "Zendrik.Scripts/Common/Texts/TimeText.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"

namespace Zendrik::Game::TextHelper {
namespace {

constexpr std::int64_t DayMilliseconds = 86'400'000;

// Divides a duration into days, hours, minutes and seconds. `Milliseconds` is the whole duration.
struct Units {
  explicit Units(std::int64_t milliseconds)
      : Milliseconds(std::max<std::int64_t>(milliseconds, 0)),
        Days(Milliseconds / DayMilliseconds),
        Hours(Milliseconds / 3'600'000 % 24),
        Minutes(Milliseconds / 60'000 % 60),
        Seconds(Milliseconds / 1000 % 60) {}

  std::int64_t Milliseconds, Days, Hours, Minutes, Seconds;
};

// Writes one unit of a duration in the player's language. `term` is the key of a text that has a number in braces for
// this unit: {0} for days, {1} for hours, {2} for minutes and {3} for seconds. So "{1}h" gives "5h".
template <class Seconds>
std::string Word(std::string_view term, const Units& units, const Seconds& seconds) {
  return fmt::format(fmt::runtime(Translate(term)), units.Days, units.Hours, units.Minutes, seconds);
}
std::string Word(std::string_view term, const Units& units) {
  return Word(term, units, units.Seconds);
}

// Writes the two largest units of a duration, such as "2d 5h". If the second one is 0, it is only written if
// `showsZero` is set: "2d 0h" instead of "2d".
std::string LargestUnits(const Units& units, bool showsZero) {
  // Each term is the key of a text, such as "{0}d" for days. Word puts the number into this text, which gives "2d".
  const auto writeTwo = [&](std::string_view firstTerm, std::string_view secondTerm, std::int64_t secondValue) {
    const bool showsSecond = showsZero || secondValue > 0;
    return Word(firstTerm, units) + (showsSecond ? " " + Word(secondTerm, units) : "");
  };
  if (units.Days > 0) return writeTwo("time_days", "time_hours", units.Hours);
  if (units.Hours > 0) return writeTwo("time_hours", "time_minutes", units.Minutes);
  if (units.Minutes > 0) return writeTwo("time_minutes", "time_seconds", units.Seconds);
  return Word("time_seconds", units);
}

}  // namespace

// Writes a duration in two units: "02:05" for 2 days and 5 hours, for 2 hours and 5 minutes, or for 2 minutes and 5
// seconds. If `isHours` is true, seconds are never written, so 5 minutes are "00:05".
std::string ParsTimeDigits(std::int64_t milliseconds, bool isHours) {
  const Units units(milliseconds);
  if (units.Days > 0) return fmt::format("{:02}:{:02}", units.Days, units.Hours);
  if (units.Hours > 0 || isHours) return fmt::format("{:02}:{:02}", units.Hours, units.Minutes);
  return fmt::format("{:02}:{:02}", units.Minutes, units.Seconds);
}

// Writes a duration in digits: "01:02:03:04" for 1 day, 2 hours, 3 minutes and 4 seconds.
std::string ParsTimeDigitsFull(std::int64_t milliseconds) {
  // Days and hours are left out if they and all larger units are 0.
  const Units units(milliseconds);
  std::string text;
  if (units.Days > 0) text += fmt::format("{:02}:", units.Days);
  if (units.Days > 0 || units.Hours > 0) text += fmt::format("{:02}:", units.Hours);
  return text + fmt::format("{:02}:{:02}", units.Minutes, units.Seconds);
}

std::string ParsTimeDigitsDaysInHours(std::int64_t milliseconds) {
  const Units units(milliseconds);
  return fmt::format("{:02}:{:02}:{:02}", units.Days * 24 + units.Hours, units.Minutes, units.Seconds);
}

// Writes a number of minutes as minutes and seconds, or a number of hours as hours and minutes. In both cases, 2.5
// gives "02:30".
std::string FormatTime(float time) {
  const auto whole = Framework::ToInteger(time);
  const auto sixtieths = Framework::ToInteger((time - static_cast<float>(whole)) * 60);
  return fmt::format("{:02}:{:02}", whole, sixtieths);
}

std::string FormatSeconds(std::int64_t milliseconds) {
  return fmt::format("{:02}", std::max<std::int64_t>(milliseconds, 0) / 1000);
}

std::string ParsTimeFull(std::int64_t milliseconds) {
  return LargestUnits(Units(milliseconds), /*showsZero=*/true);
}

std::string ParsTime(std::int64_t milliseconds) {
  return LargestUnits(Units(milliseconds), /*showsZero=*/false);
}

std::string ParsTimeFullLastDayInDigits(std::int64_t milliseconds) {
  return milliseconds <= DayMilliseconds ? ParsTimeDigitsDaysInHours(milliseconds) : ParsTimeFull(milliseconds);
}

// Writes a duration with its milliseconds: "1m 5.250s".
std::string ParsTimeShowMilliseconds(std::int64_t milliseconds) {
  const Units units(milliseconds);
  std::string text;
  if (units.Minutes > 0) text += Word("time_minutes", units) + " ";

  const std::string seconds = fmt::format("{}.{:03}", units.Seconds, units.Milliseconds % 1000);
  return text + Word("time_seconds", units, seconds);  // "5.250" becomes "5.250s"
}

// Writes a duration in all its units, with two digits each, such as "02h 03m 04s".
std::string ParseTimeFull(double seconds) {
  const Units units(Framework::ToInteger(seconds * 1000));

  // Writes one unit, such as "02h" for 2 hours. `number` is how many there are.
  const auto inTwoDigits = [&](std::string_view term, std::int64_t number) {
    const std::string word = Word(term, units);  // "2h"
    return number < 10 ? "0" + word : word;
  };

  // The text begins with the first unit that isn't 0, or with the seconds.
  std::string text;
  if (units.Days > 0) text += inTwoDigits("time_days", units.Days) + " ";
  if (units.Hours > 0 || !text.empty()) text += inTwoDigits("time_hours", units.Hours) + " ";
  if (units.Minutes > 0 || !text.empty()) text += inTwoDigits("time_minutes", units.Minutes) + " ";
  return text + inTwoDigits("time_seconds", units.Seconds);
}

}  // namespace Zendrik::Game::TextHelper
