#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.DataBinding/Behaviours/NumberFormat.h"

// Writes numbers as the player reads them.
namespace Zendrik::Game::TextHelper {

// Decides whether a shortened number shows a fraction of zeros: 1.0K or 1K.
enum class RoundingReductionType { IncludeLastZeroes, IgnoreLastZeroes };

struct MoneyFormat {
  int Length = 0;    // amounts with up to this many digits are not shortened
  int Rounding = 0;  // how many digits stand after the point; further digits are cut off
  RoundingReductionType Reduction = RoundingReductionType::IgnoreLastZeroes;
  std::string_view Prefix = {};
  std::string_view Suffix = {};
};

// Shortens a large amount: 12,345 gives "12K", and 2,500,000 with `Rounding` 1 gives "2.5M". With `Length` 6, 123,456
// gives "123,456". A negative amount gives "0".
std::string ParseMoney(std::int64_t amount, const MoneyFormat& format = {});

// 12345 gives "12,345". If `divideThousands` is false, 1234 stays "1234".
std::string GroupDigits(std::int64_t value, char delimiter = ',', bool divideThousands = true);

using DataBinding::LocalizeNumber;

// Returns "3x" for 3, and an empty text for 0.
std::string ParseMultiplier(std::int64_t amount);
// Returns "005" for 5.
std::string IndexToString(int index);
// From 4000 on, the thousands are in parentheses: 4001 gives "(IV)I". 0 and negative numbers give an empty text.
std::string ArabicToRoman(int arabic);
// Pass 1 as `modifier`: it only changes the number before the point.
std::string GetPrice(double amount, double modifier);

}  // namespace Zendrik::Game::TextHelper
