#pragma once

#include <cstdint>
#include <string>

// Writes durations as the player reads them. They are in milliseconds, unless the parameter has another name. Negative
// durations count as 0.
namespace Zendrik::Game::TextHelper {

// Writes the two largest units in digits: "02:05" for 2 days and 5 hours, and also for 2 minutes and 5 seconds. With
// `isHours`, seconds are never written.
std::string ParsTimeDigits(std::int64_t milliseconds, bool isHours = false);
// Writes all units in digits, from the largest one that isn't 0: "01:02:03:04". Minutes are always written: "00:45".
std::string ParsTimeDigitsFull(std::int64_t milliseconds);
// Writes hours, minutes and seconds, however many hours there are: "100:00:00".
std::string ParsTimeDigitsDaysInHours(std::int64_t milliseconds);
// Writes a number of minutes or hours, which must not be negative: 2.5 gives "02:30".
std::string FormatTime(float time);
// Writes only the whole seconds: "07".
std::string FormatSeconds(std::int64_t milliseconds);

// Writes the two largest units in the player's language: "2d 0h", "5m 10s" or "45s".
std::string ParsTimeFull(std::int64_t milliseconds);
// Writes the two largest units in the player's language, but leaves the second one out if it is 0: "2d" or "5m 10s".
std::string ParsTime(std::int64_t milliseconds);
// Writes up to a day in digits, as "23:59:59", and longer durations in words, as "2d 0h".
std::string ParsTimeFullLastDayInDigits(std::int64_t milliseconds);
// Writes minutes, seconds and milliseconds: "1m 5.250s".
std::string ParsTimeShowMilliseconds(std::int64_t milliseconds);
// Writes all units from the largest one that isn't 0, with two digits each: "01d 02h 03m 04s" or "45s".
std::string ParseTimeFull(double seconds);

}  // namespace Zendrik::Game::TextHelper
