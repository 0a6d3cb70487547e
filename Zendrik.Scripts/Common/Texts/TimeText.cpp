#include "Zendrik.Scripts/Common/Texts/TimeText.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"

namespace Zendrik::Game::TextHelper {
namespace {

constexpr std::int64_t DayMilliseconds = 86'400'000;

// `Milliseconds` is the whole duration.
struct Units {
  explicit Units(std::int64_t milliseconds)
      : Milliseconds(std::max<std::int64_t>(milliseconds, 0)),
        Days(Milliseconds / DayMilliseconds),
        Hours(Milliseconds / 3'600'000 % 24),
        Minutes(Milliseconds / 60'000 % 60),
        Seconds(Milliseconds / 1000 % 60) {}

  std::int64_t Milliseconds, Days, Hours, Minutes, Seconds;
};

// `term` is the key of a text such as "{1}h", which gives "5h". The number in braces chooses the unit: 0 means days.
template <class Seconds>
std::string Word(std::string_view term, const Units& units, const Seconds& seconds) {
  return fmt::format(fmt::runtime(Translate(term)), units.Days, units.Hours, units.Minutes, seconds);
}
std::string Word(std::string_view term, const Units& units) {
  return Word(term, units, units.Seconds);
}

// With `showsZero`, the second unit is also written if it is 0: "2d 0h" instead of "2d".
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

std::string ParsTimeDigits(std::int64_t milliseconds, bool isHours) {
  const Units units(milliseconds);
  if (units.Days > 0) return fmt::format("{:02}:{:02}", units.Days, units.Hours);
  if (units.Hours > 0 || isHours) return fmt::format("{:02}:{:02}", units.Hours, units.Minutes);
  return fmt::format("{:02}:{:02}", units.Minutes, units.Seconds);
}

std::string ParsTimeDigitsFull(std::int64_t milliseconds) {
  const Units units(milliseconds);
  std::string text;
  if (units.Days > 0) text += fmt::format("{:02}:", units.Days);
  if (units.Days > 0 || units.Hours > 0) text += fmt::format("{:02}:", units.Hours);
  return text + fmt::format("{:02}:{:02}", units.Minutes, units.Seconds);  // "01:02:03:04", or "00:45"
}

std::string ParsTimeDigitsDaysInHours(std::int64_t milliseconds) {
  const Units units(milliseconds);
  return fmt::format("{:02}:{:02}:{:02}", units.Days * 24 + units.Hours, units.Minutes, units.Seconds);
}

std::string FormatTime(float time) {
  const auto whole = Framework::ToInteger(time);  // a number of minutes, or of hours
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

std::string ParsTimeShowMilliseconds(std::int64_t milliseconds) {
  const Units units(milliseconds);
  std::string text;
  if (units.Minutes > 0) text += Word("time_minutes", units) + " ";

  const std::string seconds = fmt::format("{}.{:03}", units.Seconds, units.Milliseconds % 1000);
  return text + Word("time_seconds", units, seconds);  // "5.250" becomes "5.250s"
}

std::string ParseTimeFull(double seconds) {
  const Units units(Framework::ToInteger(seconds * 1000));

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
