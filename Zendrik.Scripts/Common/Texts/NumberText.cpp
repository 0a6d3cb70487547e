#include "Zendrik.Scripts/Common/Texts/NumberText.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Zendrik::Game::TextHelper {

std::string ParseMoney(std::int64_t amount, const MoneyFormat& format) {
  amount = std::max<std::int64_t>(amount, 0);
  const std::string digits = fmt::to_string(amount);
  std::string text(format.Prefix);
  if (amount > 0 && static_cast<int>(digits.size()) <= format.Length) {
    text += GroupDigits(amount);
  } else {
    const std::size_t thousands = (digits.size() - 1) / 3;
    const std::size_t whole = digits.size() - 3 * thousands;
    const auto fraction = digits.substr(whole, static_cast<std::size_t>(std::max(format.Rounding, 0)));
    text += digits.substr(0, whole);
    const bool showsZeros = format.Reduction == RoundingReductionType::IncludeLastZeroes && !fraction.empty();
    if (showsZeros || fraction.find_first_not_of('0') != fraction.npos) text += "." + fraction;
    if (thousands > 0) text += "KMBTPE"[thousands - 1];
  }
  return text.append(format.Suffix);
}

std::string GroupDigits(std::int64_t value, char delimiter, bool divideThousands) {
  std::string text = fmt::to_string(value);
  if (text.size() == 4 && !divideThousands) return text;
  for (std::size_t end = text.size(); end > 3; end -= 3) text.insert(end - 3, 1, delimiter);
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
  const auto digit = [arabic](int unit) { return static_cast<std::size_t>(arabic / unit % 10); };
  const std::string thousands =
      arabic < 4000 ? std::string(digit(1000), 'M') : "(" + ArabicToRoman(arabic / 1000) + ")";
  return thousands + hundreds[digit(100)] + tens[digit(10)] + ones[digit(1)];
}

std::string GetPrice(double amount, double modifier) {
  // 4.35 is a little less than that in binary, and must not lose its last cent.
  constexpr double tolerance = 1e-6;
  const std::int64_t cents = Framework::ToInteger(amount * 100 + tolerance) % 100;
  const std::int64_t whole = Framework::ToInteger(amount * modifier + tolerance);
  return cents == 0 ? fmt::to_string(whole) : fmt::format("{0}.{1:02}", whole, cents);
}

}  // namespace Zendrik::Game::TextHelper
