#include "Orvane.DataBinding/Behaviours/NumberFormat.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "Engine/Text/Localization.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/FunctionRef.h"

namespace DataBinding {
namespace {

struct Pattern {
  std::size_t LeastWhole = 1, LeastDecimals = 0, MostDecimals = 0;
  bool IsGrouped = false, IsPercent = false;
};

Pattern ReadPattern(std::string_view text) {
  Pattern pattern;
  if (text.find_first_not_of("0#,.") == text.npos) {
    const std::string_view whole = text.substr(0, text.find('.'));
    const std::string_view decimals = text.substr(std::min(whole.size() + 1, text.size()));
    pattern.LeastWhole = static_cast<std::size_t>(std::ranges::count(whole, '0'));
    pattern.LeastDecimals = static_cast<std::size_t>(std::ranges::count(decimals, '0'));
    pattern.MostDecimals = decimals.size();
    pattern.IsGrouped = whole.find(',') != whole.npos;
    return pattern;
  }
  const char letter = static_cast<char>(text[0] & ~0x20);
  std::size_t count = letter == 'D' ? 1 : 2;
  const char* const end = text.data() + text.size();
  const bool isCounted = text.size() == 1 || std::from_chars(text.data() + 1, end, count).ptr == end;
  if (!isCounted || text.size() > 3 || std::string_view("NFDP").find(letter) == text.npos) {
    throw Framework::FormatError();
  }
  if (letter == 'D') return {.LeastWhole = count};
  return {1, count, count, letter != 'F', letter == 'P'};
}

template <class T>
std::string FormatAny(T value, std::string_view text, const Separators& separators) {
  Pattern pattern;
  std::string digits;
  if (text.empty() || !std::isfinite(static_cast<double>(value))) {
    digits = fmt::format("{}", value);
  } else {
    pattern = ReadPattern(text);
    const long double scale = std::pow(10.0L, static_cast<int>(pattern.MostDecimals));
    const long double shown =
        std::round(static_cast<long double>(value) * (pattern.IsPercent ? 100 : 1) * scale) / scale;
    digits = fmt::format("{:.{}f}", shown == 0 ? 0 : shown, pattern.MostDecimals);
  }
  const bool isNegative = digits.starts_with('-');
  const std::size_t point = std::min(digits.find('.'), digits.size());
  std::string whole = digits.substr(isNegative, point - isNegative);
  std::string decimals = digits.substr(std::min(point + 1, digits.size()));
  while (!text.empty() && decimals.size() > pattern.LeastDecimals && decimals.ends_with('0')) decimals.pop_back();
  if (whole == "0") whole.clear();
  if (whole.size() < pattern.LeastWhole) whole.insert(0, pattern.LeastWhole - whole.size(), '0');
  for (std::size_t at = whole.size(); pattern.IsGrouped && at > 3;) whole.insert(at -= 3, separators.Group);
  return fmt::format("{}{}{}{}{}", isNegative ? "-" : "", whole, decimals.empty() ? "" : separators.Decimal, decimals,
                     pattern.IsPercent ? "%" : "");
}

std::string FillIn(std::string_view format, Framework::FunctionRef<std::string(std::string_view pattern)> argument) {
  std::string text;
  for (std::size_t at = 0; at < format.size(); ++at) {
    const std::string_view rest = format.substr(at);
    if (rest.starts_with("{{") || rest.starts_with("}}")) {
      text += format[at++];
    } else if (rest[0] != '{' && rest[0] != '}') {
      text += rest[0];
    } else {
      const std::size_t end = rest.find('}');
      if (end == rest.npos || !(rest.starts_with("{0}") || rest.starts_with("{0:"))) throw Framework::FormatError();
      text += argument(end > 3 ? rest.substr(3, end - 3) : "");
      at += end;
    }
  }
  return text;
}

template <class T>
std::string FillInNumber(std::string_view format, T value) {
  if (format.empty()) return FormatNumber(value);
  return FillIn(format, [=](std::string_view pattern) { return LocalizeNumber(FormatNumber(value, pattern)); });
}

}  // namespace

std::string LocalizeNumber(std::string_view number) {
  using Engine::Localization;
  std::string text;
  for (const char sign : number) {
    const char* const term = sign == ','   ? "number_group_separator"
                             : sign == '.' ? "number_decimal_separator"
                                           : nullptr;
    text += term && Localization::HasTerm(term) ? Localization::Translate(term) : std::string(1, sign);
  }
  return text;
}

std::string FormatNumber(std::int64_t value, std::string_view pattern, const Separators& separators) {
  return FormatAny(value, pattern, separators);
}
std::string FormatNumber(float value, std::string_view pattern, const Separators& separators) {
  return FormatAny(value, pattern, separators);
}
std::string FormatNumber(double value, std::string_view pattern, const Separators& separators) {
  return FormatAny(value, pattern, separators);
}

std::string FormatText(std::string_view format, std::int64_t value) {
  return FillInNumber(format, value);
}
std::string FormatText(std::string_view format, float value) {
  return FillInNumber(format, value);
}
std::string FormatText(std::string_view format, double value) {
  return FillInNumber(format, value);
}
std::string FormatText(std::string_view format, std::string_view value) {
  if (format.empty()) return std::string(value);
  return FillIn(format, [=](std::string_view) { return std::string(value); });
}

}  // namespace DataBinding
