#include "Zendrik.Scripts/Common/Texts/NumberText.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Zendrik::Game::TextHelper {
namespace {

// "2500000" gives "2.5M" if Rounding allows one digit after the point. The comments below are for this number.
std::string ShortenNumber(const std::string& digits, const MoneyFormat& format) {
  const std::size_t thousands = (digits.size() - 1) / 3;          // 2, because it is divided by 1,000 twice
  const std::size_t wholeDigits = digits.size() - 3 * thousands;  // 1, because "2" stands before the point
  const std::size_t decimals = static_cast<std::size_t>(std::max(format.Rounding, 0));
  const std::string fraction = digits.substr(wholeDigits, decimals);  // "5"
  const bool hasFraction = fraction.find_first_not_of('0') != fraction.npos;
  const bool showsZeros = format.Reduction == RoundingReductionType::IncludeLastZeroes && !fraction.empty();

  std::string text = digits.substr(0, wholeDigits);
  if (hasFraction || showsZeros) text += "." + fraction;
  if (thousands > 0) text += "KMBTPE"[thousands - 1];  // K for thousands, M for millions and so on
  return text;
}

}  // namespace

std::string ParseMoney(std::int64_t amount, const MoneyFormat& format) {
  amount = std::max<std::int64_t>(amount, 0);
  const std::string digits = fmt::to_string(amount);
  const bool isInFull = static_cast<int>(digits.size()) <= format.Length;

  std::string text(format.Prefix);
  text += isInFull ? GroupDigits(amount) : ShortenNumber(digits, format);  // "12,345" or "12K"
  return text.append(format.Suffix);
}

std::string GroupDigits(std::int64_t value, char delimiter, bool divideThousands) {
  std::string text = fmt::to_string(value);
  if (text.size() == 4 && !divideThousands) return text;

  // From the end to the beginning, so that no delimiter moves the place of the next one.
  const std::size_t firstGroup = value < 0 ? 4 : 3;  // a minus belongs to the first group
  for (std::size_t end = text.size(); end > firstGroup; end -= 3) text.insert(end - 3, 1, delimiter);
  return text;
}

std::string ParseMultiplier(std::int64_t amount) {
  return amount == 0 ? std::string() : fmt::format("{}x", amount);
}

std::string IndexToString(int index) {
  return fmt::format("{:03}", index);
}

std::string ArabicToRoman(int arabic) {
  constexpr std::array<const char*, 10> hundreds = {"", "C", "CC", "CCC", "CD", "D", "DC", "DCC", "DCCC", "CM"};
  constexpr std::array<const char*, 10> tens = {"", "X", "XX", "XXX", "XL", "L", "LX", "LXX", "LXXX", "XC"};
  constexpr std::array<const char*, 10> ones = {"", "I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX"};
  if (arabic <= 0) return {};

  // There is no numeral above M, which is 1,000. So from 4,000 on, the thousands are written as a number of their own.
  const auto digit = [arabic](int unit) { return static_cast<std::size_t>(arabic / unit % 10); };
  const std::string thousands =
      arabic < 4000 ? std::string(digit(1000), 'M') : "(" + ArabicToRoman(arabic / 1000) + ")";
  return thousands + hundreds[digit(100)] + tens[digit(10)] + ones[digit(1)];
}

// 4.05 gives "4.05", and 4 gives "4". `modifier` doesn't change the cents, so always pass 1.
std::string GetPrice(double amount, double modifier) {
  // The computer stores 4.35 as a number that is a little smaller. Without the tolerance, it would lose its last cent.
  constexpr double tolerance = 1e-6;
  const std::int64_t beforePoint = Framework::ToInteger(amount * modifier + tolerance);
  const std::int64_t cents = Framework::ToInteger(amount * 100 + tolerance) % 100;
  return cents == 0 ? fmt::to_string(beforePoint) : fmt::format("{0}.{1:02}", beforePoint, cents);
}

}  // namespace Zendrik::Game::TextHelper
