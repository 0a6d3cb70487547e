#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.DataBinding/Behaviours/NumberFormat.h"

// Numbers as the player reads them.
namespace Zendrik::Game::TextHelper {

// What the fraction of a shortened number shows when it ends in zeros or consists of them: 1.0K or 1K.
enum class RoundingReductionType { IncludeLastZeroes, IgnoreLastZeroes };

struct MoneyFormat {
  int Length = 0;    // up to so many digits, the amount is written in full
  int Rounding = 0;  // so many digits after the point; the rest is cut off
  RoundingReductionType Reduction = RoundingReductionType::IgnoreLastZeroes;
  std::string_view Prefix = {};
  std::string_view Suffix = {};
};

// 999, 12K, 2.5M ... 9E, or 123,456 where that many digits are allowed. A negative amount reads as 0.
std::string ParseMoney(std::int64_t amount, const MoneyFormat& format = {});

// "12,345". A number of four digits stays as it is ("1234") unless thousands are to be divided too.
std::string GroupDigits(std::int64_t value, char delimiter = ',', bool divideThousands = true);

using DataBinding::LocalizeNumber;

// "3x", and nothing for 0.
std::string ParseMultiplier(std::int64_t amount);
// "005"
std::string IndexToString(int index);
// "MCMXCIV". From 4000 on the thousands stand in parentheses: "(IV)". Nothing for 0.
std::string ArabicToRoman(int arabic);
// The whole price times the modifier, with the cents of a price that has some: "499", "4.05".
std::string GetPrice(double amount, double modifier);

}  // namespace Zendrik::Game::TextHelper
