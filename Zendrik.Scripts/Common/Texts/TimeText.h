#pragma once

#include <cstdint>
#include <string>

// Durations as the player reads them, given in milliseconds unless a name says otherwise. A negative one counts as 0.
namespace Zendrik::Game::TextHelper {

// In digits, two for each unit.
//
// The two largest units: days and hours "02:05", hours and minutes, or minutes and seconds. With isHours, hours and
// minutes stand even for less than an hour.
std::string ParsTimeDigits(std::int64_t milliseconds, bool isHours = false);
// From the largest unit that is not 0, but minutes at least: "01:02:03:04", "00:45".
std::string ParsTimeDigitsFull(std::int64_t milliseconds);
// Always hours, minutes and seconds: "100:00:00".
std::string ParsTimeDigitsDaysInHours(std::int64_t milliseconds);
// "02:30" for 2.5: the whole part, and the fraction in sixtieths.
std::string FormatTime(float time);
// Whole seconds alone: "07".
std::string FormatSeconds(std::int64_t milliseconds);

// In words of the player's language.
//
// The two largest units: "2d 0h", "5m 10s", "45s".
std::string ParsTimeFull(std::int64_t milliseconds);
// The same without a second unit that is 0: "2d".
std::string ParsTime(std::int64_t milliseconds);
// Digits up to a day, words beyond.
std::string ParsTimeFullLastDayInDigits(std::int64_t milliseconds);
// "1m 5.250s"
std::string ParsTimeShowMilliseconds(std::int64_t milliseconds);
// All units, two digits each: "01d 02h 03m 04s", "45s".
std::string ParseTimeFull(double seconds);

}  // namespace Zendrik::Game::TextHelper
