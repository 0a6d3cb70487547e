#pragma once

#include <concepts>
#include <cstdint>
#include <string>

// Turns numbers into the short texts that screens show: "9,999", "12.3K", "1.24M". Numbers below `minValueToFormat` are
// not shortened.
namespace Zendrik::Game::NumberFormatter {

constexpr std::int64_t MinValueToFormat = 10'000;

// Call AsReward or AsPrice instead, which also round the number.
std::string FormatNumber(std::int64_t number, bool roundUp, std::int64_t minValueToFormat = MinValueToFormat);
// 12,345 gives 12,300, or 12,400 if `roundUp` is true. Numbers below 10,000 stay as they are.
std::int64_t RoundToThreeDigits(std::int64_t number, bool roundUp);

// Rounds large numbers down, so that the text doesn't promise more than the player gets.
std::string AsReward(double number, std::int64_t minValueToFormat = MinValueToFormat);
std::string AsReward(std::integral auto number, std::int64_t minValueToFormat = MinValueToFormat) {
  return FormatNumber(RoundToThreeDigits(number, /*roundUp=*/false), /*roundUp=*/false, minValueToFormat);
}
// Rounds large numbers up, so that the text doesn't name less than the price.
std::string AsPrice(double number, std::int64_t minValueToFormat = MinValueToFormat);
std::string AsPrice(std::integral auto number, std::int64_t minValueToFormat = MinValueToFormat) {
  return FormatNumber(RoundToThreeDigits(number, /*roundUp=*/true), /*roundUp=*/true, minValueToFormat);
}
// Returns the number in full, with two decimals at most: "1,234,567" or "1.25".
std::string AsLargeReward(double number);
std::string AsLargeReward(std::integral auto number) {
  return AsLargeReward(static_cast<double>(number));
}

}  // namespace Zendrik::Game::NumberFormatter
