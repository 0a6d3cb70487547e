#include "Zendrik.Scripts/Common/Texts/TimeText.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"

namespace Zendrik::Game::TextHelper {
namespace {

constexpr std::int64_t DayMilliseconds = 86'400'000;

struct Units {
  explicit Units(std::int64_t milliseconds)
      : Milliseconds(std::max<std::int64_t>(milliseconds, 0)),
        Days(Milliseconds / DayMilliseconds),
        Hours(Milliseconds / 3'600'000 % 24),
        Minutes(Milliseconds / 60'000 % 60),
        Seconds(Milliseconds / 1000 % 60) {}

  std::int64_t Milliseconds, Days, Hours, Minutes, Seconds;
};

// Terms name the unit that they show by its place: "{1} hours".
template <class Seconds>
std::string Word(std::string_view term, const Units& units, const Seconds& seconds) {
  return fmt::format(fmt::runtime(Translate(term)), units.Days, units.Hours, units.Minutes, seconds);
}
std::string Word(std::string_view term, const Units& units) {
  return Word(term, units, units.Seconds);
}

std::string LargestUnits(const Units& units, bool showsZero) {
  const auto two = [&](std::string_view first, std::string_view second, std::int64_t secondValue) {
    return Word(first, units) + (showsZero || secondValue > 0 ? " " + Word(second, units) : "");
  };
  if (units.Days > 0) return two("time_days", "time_hours", units.Hours);
  if (units.Hours > 0) return two("time_hours", "time_minutes", units.Minutes);
  if (units.Minutes > 0) return two("time_minutes", "time_seconds", units.Seconds);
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
  return text + fmt::format("{:02}:{:02}", units.Minutes, units.Seconds);
}

std::string ParsTimeDigitsDaysInHours(std::int64_t milliseconds) {
  const Units units(milliseconds);
  return fmt::format("{:02}:{:02}:{:02}", units.Days * 24 + units.Hours, units.Minutes, units.Seconds);
}

std::string FormatTime(float time) {
  const auto whole = Framework::ToInteger(time);
  return fmt::format("{:02}:{:02}", whole, Framework::ToInteger((time - static_cast<float>(whole)) * 60));
}

std::string FormatSeconds(std::int64_t milliseconds) {
  return fmt::format("{:02}", std::max<std::int64_t>(milliseconds, 0) / 1000);
}

std::string ParsTimeFull(std::int64_t milliseconds) {
  return LargestUnits(Units(milliseconds), true);
}

std::string ParsTime(std::int64_t milliseconds) {
  return LargestUnits(Units(milliseconds), false);
}

std::string ParsTimeFullLastDayInDigits(std::int64_t milliseconds) {
  return milliseconds <= DayMilliseconds ? ParsTimeDigitsDaysInHours(milliseconds) : ParsTimeFull(milliseconds);
}

std::string ParsTimeShowMilliseconds(std::int64_t milliseconds) {
  const Units units(milliseconds);
  return (units.Minutes > 0 ? Word("time_minutes", units) + " " : "") + fmt::format("{}.", units.Seconds) +
         Word("time_seconds", units, fmt::format("{:03}", units.Milliseconds % 1000));
}

std::string ParseTimeFull(double seconds) {
  const Units units(Framework::ToInteger(seconds * 1000));
  std::string text;
  const auto add = [&](std::string_view term, std::int64_t value, bool isLast = false) {
    if (value == 0 && text.empty() && !isLast) return;
    text += (text.empty() ? "" : " ") + std::string(value < 10 ? "0" : "") + Word(term, units);
  };
  add("time_days", units.Days);
  add("time_hours", units.Hours);
  add("time_minutes", units.Minutes);
  add("time_seconds", units.Seconds, true);
  return text;
}

}  // namespace Zendrik::Game::TextHelper
