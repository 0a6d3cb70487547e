#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <string_view>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"

namespace Zendrik::Game::NumberFormatter {
namespace {

constexpr std::int64_t Largest = std::numeric_limits<std::int64_t>::max();

// The lowest of all numbers has no positive counterpart, so it gives the largest.
std::int64_t Magnitude(std::int64_t number) {
  return number < -Largest ? Largest : std::abs(number);
}

// 25 hundredths give ".25", and 50 give ".5".
std::string WriteDecimals(int hundredths) {
  if (hundredths == 0) return "";
  const bool isSecondDecimalZero = hundredths % 10 == 0;
  return isSecondDecimalZero ? fmt::format(".{}", hundredths / 10) : fmt::format(".{:02}", hundredths);
}

// -1234.567 gives "-1,234.57".
std::string WriteNumber(double number) {
  // Round to two decimals. 1.999 gives 2.
  double whole = std::trunc(std::abs(number));
  auto hundredths = Framework::ToInteger<int>(std::round((std::abs(number) - whole) * 100));
  if (hundredths == 100) {
    whole += 1;
    hundredths = 0;
  }

  const bool fitsIntoInteger = whole < 0x1p63;
  const std::int64_t beforePoint = fitsIntoInteger ? static_cast<std::int64_t>(whole) : Largest;
  const std::string text = TextHelper::GroupDigits(beforePoint) + WriteDecimals(hundredths);
  const bool isNegative = number < 0 && text != "0";  // -0.001 is shown as "0"
  return TextHelper::LocalizeNumber(isNegative ? "-" + text : text);
}

// Numbers from `minValueToFormat` on are shortened: 12,345 gives "12.3K". Numbers from 10,000 on are always rounded to
// three digits, even if they aren't shortened: "12,300".
std::string Shortened(double number, bool roundUp, std::int64_t minValueToFormat) {
  constexpr std::int64_t roundedFrom = MinValueToFormat;  // always 10,000; the parameter is the same only by default
  const std::int64_t shortenedFrom = minValueToFormat;
  const bool staysAsItIs = std::abs(number) < static_cast<double>(std::min(roundedFrom, shortenedFrom));  // below both
  if (staysAsItIs) return WriteNumber(number);

  // FormatNumber alone would round to the nearest: 12,345 would give "12.35K", which promises too much as a reward. It
  // only needs `roundUp` for numbers above 100Q, which still have more than three digits.
  const auto whole = Framework::ToInteger<std::int64_t>(number);
  return FormatNumber(RoundToThreeDigits(whole, roundUp), roundUp, minValueToFormat);
}

// Returns the number before the unit in a short text: 12,300 thousandths give the 12.3 in "12.3M".
double RoundForUnit(std::int64_t thousandths, bool isNegative, bool roundUp) {
  const double sign = isNegative ? -1 : 1;
  // Prices and rewards come here with three digits, except for those above 100Q. So hardly any lies between 100 and
  // 101, and it doesn't matter that the limit isn't 100.
  const bool hasDecimals = thousandths < 101'000;
  if (hasDecimals) {
    const std::int64_t hundredths = (thousandths + 5) / 10;  // rounded to the nearest: 12,345 gives 1,235
    return sign * static_cast<double>(hundredths) / 100;
  }
  const double exact = sign * static_cast<double>(thousandths) / 1000;
  return roundUp ? std::ceil(exact) : std::floor(exact);
}

}  // namespace

std::string AsLargeReward(double number) {
  return WriteNumber(number);
}

std::int64_t RoundToThreeDigits(std::int64_t number, bool roundUp) {
  const std::int64_t magnitude = Magnitude(number);
  if (magnitude < MinValueToFormat) return number;

  // Find the step: 12,345 is rounded to a multiple of 100. There is no unit above Q, so the step grows no further than
  // for 1.23Q, and larger numbers keep more than three digits.
  constexpr std::int64_t largestStep = 10'000'000'000'000;  // 0.01Q
  std::int64_t step = 1;
  while (magnitude / step >= 1000 && step < largestStep) step *= 10;

  std::int64_t rounded = magnitude / step * step;
  if (roundUp && rounded < magnitude) {
    const bool wouldOverflow = rounded > Largest - step;
    rounded = wouldOverflow ? Largest : rounded + step;
  }
  return number < 0 ? -rounded : rounded;
}

// 12,345 gives "12.35K", rounded to the nearest. 123,456 is too long for decimals: it gives "124K" if `roundUp` is
// true, and otherwise "123K".
std::string FormatNumber(std::int64_t number, bool roundUp, std::int64_t minValueToFormat) {
  const std::int64_t magnitude = Magnitude(number);
  if (magnitude < minValueToFormat) {
    const char* const minus = number < 0 ? "-" : "";
    return minus + TextHelper::LocalizeNumber(TextHelper::GroupDigits(magnitude));
  }

  // 12,345,678 gives the unit M and 12,345 thousandths, which are 12.345 millions.
  constexpr std::string_view units = "KMBTQ";
  std::size_t unit = 0;
  std::int64_t thousandths = magnitude;
  while (thousandths >= 1'000'000 && unit + 1 < units.size()) {
    thousandths /= 1000;
    ++unit;
  }
  const double beforeUnit = RoundForUnit(thousandths, /*isNegative=*/number < 0, roundUp);
  return WriteNumber(beforeUnit) + units[unit];  // with a minus if the number is negative
}

std::string AsReward(double number, std::int64_t minValueToFormat) {
  return Shortened(number, /*roundUp=*/false, minValueToFormat);
}

std::string AsPrice(double number, std::int64_t minValueToFormat) {
  return Shortened(number, /*roundUp=*/true, minValueToFormat);
}

}  // namespace Zendrik::Game::NumberFormatter
