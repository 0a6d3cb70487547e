#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

#include <fmt/format.h>

#include <cmath>
#include <limits>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"

namespace Zendrik::Game::NumberFormatter {
namespace {

constexpr std::int64_t Largest = std::numeric_limits<std::int64_t>::max();

std::int64_t Magnitude(std::int64_t number) {
  return number < -Largest ? Largest : std::abs(number);
}

std::string Shortened(double number, bool roundUp, std::int64_t minValueToFormat) {
  if (std::abs(number) < static_cast<double>(std::min(minValueToFormat, MinValueToFormat)))
    return AsLargeReward(number);
  return FormatNumber(RoundToThreeDigits(Framework::ToInteger<std::int64_t>(number), roundUp), roundUp,
                      minValueToFormat);
}

}  // namespace

std::string AsLargeReward(double number) {
  double whole = std::trunc(std::abs(number));
  auto hundredths = Framework::ToInteger<int>(std::round((std::abs(number) - whole) * 100));
  if (hundredths == 100) whole += 1, hundredths = 0;
  std::string text = TextHelper::GroupDigits(whole < 0x1p63 ? static_cast<std::int64_t>(whole) : Largest);
  if (hundredths > 0) text += hundredths % 10 ? fmt::format(".{:02}", hundredths) : fmt::format(".{}", hundredths / 10);
  return TextHelper::LocalizeNumber(number < 0 && text != "0" ? "-" + text : text);
}

std::int64_t RoundToThreeDigits(std::int64_t number, bool roundUp) {
  const std::int64_t magnitude = Magnitude(number);
  if (magnitude < MinValueToFormat) return number;
  std::int64_t step = 1;
  while (magnitude / step >= 1000 && step < 10'000'000'000'000) step *= 10;
  std::int64_t rounded = magnitude / step * step;
  if (roundUp && rounded < magnitude) rounded = rounded > Largest - step ? Largest : rounded + step;
  return number < 0 ? -rounded : rounded;
}

std::string FormatNumber(std::int64_t number, bool roundUp, std::int64_t minValueToFormat) {
  std::int64_t thousandths = Magnitude(number);
  if (thousandths < minValueToFormat)
    return (number < 0 ? "-" : "") + TextHelper::LocalizeNumber(TextHelper::GroupDigits(thousandths));
  const char* suffix = "KMBTQ";
  for (; thousandths >= 1'000'000 && suffix[1]; ++suffix) thousandths /= 1000;
  const double sign = number < 0 ? -1 : 1, units = sign * static_cast<double>(thousandths) / 1000;
  if (thousandths < 101'000) return AsLargeReward(sign * static_cast<double>((thousandths + 5) / 10) / 100) + *suffix;
  return AsLargeReward(roundUp ? std::ceil(units) : std::floor(units)) + *suffix;
}

std::string AsReward(double number, std::int64_t minValueToFormat) {
  return Shortened(number, false, minValueToFormat);
}

std::string AsPrice(double number, std::int64_t minValueToFormat) {
  return Shortened(number, true, minValueToFormat);
}

}  // namespace Zendrik::Game::NumberFormatter
