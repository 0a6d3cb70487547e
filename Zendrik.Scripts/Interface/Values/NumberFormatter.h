#pragma once

#include <concepts>
#include <cstdint>
#include <string>

// Counts as every screen shows them: "9,999", "12.3K", "1.24M". Below minValueToFormat a number stands in full.
namespace Zendrik::Game::NumberFormatter {

constexpr std::int64_t MinValueToFormat = 10'000;

std::string FormatNumber(std::int64_t number, bool roundUp, std::int64_t minValueToFormat = MinValueToFormat);
// To three digits, towards or away from zero; what is below 10,000 stays as it is.
std::int64_t RoundToThreeDigits(std::int64_t number, bool roundUp);

// Never more than the player gets ...
std::string AsReward(double number, std::int64_t minValueToFormat = MinValueToFormat);
std::string AsReward(std::integral auto number, std::int64_t minValueToFormat = MinValueToFormat) {
  return FormatNumber(RoundToThreeDigits(number, false), false, minValueToFormat);
}
// ... and never less than it costs.
std::string AsPrice(double number, std::int64_t minValueToFormat = MinValueToFormat);
std::string AsPrice(std::integral auto number, std::int64_t minValueToFormat = MinValueToFormat) {
  return FormatNumber(RoundToThreeDigits(number, true), true, minValueToFormat);
}
// In full, with two decimals at most: "1,234,567".
std::string AsLargeReward(double number);
std::string AsLargeReward(std::integral auto number) {
  return AsLargeReward(static_cast<double>(number));
}

}  // namespace Zendrik::Game::NumberFormatter
