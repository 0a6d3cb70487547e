#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Short durations in the player's language.
namespace Zendrik::Game {

// The whole count of the largest unit that is reached: "59m", "1d".
std::string ConvertSecondsToLocalizedTimeAbbreviation(double seconds);
// "5m ago"; a minute at least. Both times are milliseconds since 1970.
std::string ConvertToTimeAgoShortTextFromMilliseconds(std::int64_t then, std::int64_t now);
// The term with the number for {[TIME]}; empty where there is no such term.
std::string GetLocalizedTime(std::string_view key, std::int64_t time);

}  // namespace Zendrik::Game
