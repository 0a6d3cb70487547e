#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Writes short durations in the player's language.
namespace Zendrik::Game {

// Writes only the largest unit: 59 minutes and 59 seconds give "59m", and 30 hours give "1d".
std::string ConvertSecondsToLocalizedTimeAbbreviation(double seconds);
// Gives, for example, "5m ago". Less than a minute counts as one.
std::string ConvertToTimeAgoShortTextFromMilliseconds(std::int64_t then, std::int64_t now);
// Puts `time` in the place of {[TIME]}. Returns an empty text if there is no such key.
std::string GetLocalizedTime(std::string_view key, std::int64_t time);

}  // namespace Zendrik::Game
