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

// For example, "#,0.0#" means: at least one digit before the point and one behind it, at most two behind it, and
// separators between thousands.
struct Pattern {
  std::size_t MinWholeDigits = 1, MinDecimals = 0, MaxDecimals = 0;
  bool IsGrouped = false, IsPercent = false;
};

// For instance "#,0.##".
Pattern ReadDigitPattern(std::string_view text) {
  // The point may be missing.
  const std::string_view whole = text.substr(0, text.find('.'));
  const std::string_view decimals = text.substr(std::min(whole.size() + 1, text.size()));

  // "0" stands for a digit that is always shown, and "#" for one that is shown if it is needed.
  Pattern pattern;
  pattern.MinWholeDigits = static_cast<std::size_t>(std::ranges::count(whole, '0'));
  pattern.MinDecimals = static_cast<std::size_t>(std::ranges::count(decimals, '0'));
  pattern.MaxDecimals = decimals.size();
  pattern.IsGrouped = whole.find(',') != whole.npos;
  return pattern;
}

// A pattern of a letter and a number, which may be left out:
//
//   D3   a whole number with at least 3 digits
//   F2   2 decimals
//   N2   2 decimals, and separators between thousands
//   P2   the same as N2, but in percent
Pattern ReadLetterPattern(std::string_view text) {
  const char letter = static_cast<char>(text[0] & ~0x20);  // makes it a capital
  std::size_t count = letter == 'D' ? 1 : 2;
  const char* const end = text.data() + text.size();
  const bool hasGoodCount = text.size() == 1 || std::from_chars(text.data() + 1, end, count).ptr == end;
  const bool isKnown = std::string_view("NFDP").find(letter) != text.npos;
  if (!isKnown || !hasGoodCount || text.size() > 3) throw Framework::FormatError();

  if (letter == 'D') return {.MinWholeDigits = count};
  return {.MinDecimals = count, .MaxDecimals = count, .IsGrouped = letter != 'F', .IsPercent = letter == 'P'};
}

Pattern ReadPattern(std::string_view text) {
  const bool hasOnlyDigits = text.find_first_not_of("0#,.") == text.npos;
  return hasOnlyDigits ? ReadDigitPattern(text) : ReadLetterPattern(text);
}

// Halves are rounded away from zero.
std::string WriteRounded(long double value, const Pattern& pattern) {
  const long double scale = std::pow(10.0L, static_cast<int>(pattern.MaxDecimals));
  const long double rounded = std::round(value * (pattern.IsPercent ? 100 : 1) * scale) / scale;
  const long double shown = rounded == 0 ? 0 : rounded;  // otherwise, -0.2 would give "-0"
  return fmt::format("{:.{}f}", shown, pattern.MaxDecimals);
}

// Writes a number as a pattern says: 1234.56 and "N1" give "1,234.6".
template <class T>
std::string FormatAny(T value, std::string_view patternText, const Separators& separators) {
  // Without a pattern, a number is as short as possible. Infinity has no digits that a pattern could change.
  Pattern pattern;  // asks for one digit before the point, and for nothing else
  std::string digits;
  if (patternText.empty() || !std::isfinite(static_cast<double>(value))) {
    digits = fmt::format("{}", value);
  } else {
    pattern = ReadPattern(patternText);
    digits = WriteRounded(static_cast<long double>(value), pattern);  // for a percentage, multiplies by 100
  }

  const bool isNegative = digits.starts_with('-');
  const std::size_t point = std::min(digits.find('.'), digits.size());
  std::string whole = digits.substr(isNegative, point - isNegative);
  std::string decimals = digits.substr(std::min(point + 1, digits.size()));

  // Bring both parts to the length that the pattern demands.
  while (!patternText.empty() && decimals.size() > pattern.MinDecimals && decimals.ends_with('0')) decimals.pop_back();
  if (whole == "0") whole.clear();  // "#.0" shows a half as ".5"
  if (whole.size() < pattern.MinWholeDigits) whole.insert(0, pattern.MinWholeDigits - whole.size(), '0');

  if (pattern.IsGrouped) {
    for (std::size_t at = whole.size(); at > 3;) {
      at -= 3;
      whole.insert(at, separators.Group);
    }
  }
  return fmt::format("{}{}{}{}{}", isNegative ? "-" : "", whole, decimals.empty() ? "" : separators.Decimal, decimals,
                     pattern.IsPercent ? "%" : "");
}

// Replaces each "{0}" and "{0:pattern}" in a text by what `argument` returns for the pattern. A bracket that belongs to
// the text is doubled: "{{" gives "{".
std::string FillIn(std::string_view format, Framework::FunctionRef<std::string(std::string_view pattern)> argument) {
  std::string text;
  std::size_t at = 0;
  while (at < format.size()) {
    const std::string_view rest = format.substr(at);
    const bool isDoubleBracket = rest.starts_with("{{") || rest.starts_with("}}");
    const bool isBracket = rest[0] == '{' || rest[0] == '}';
    if (isDoubleBracket) {
      text += rest[0];
      at += 2;
    } else if (!isBracket) {
      text += rest[0];
      ++at;
    } else {
      const std::size_t end = rest.find('}');
      const bool isPlace = rest.starts_with("{0}") || rest.starts_with("{0:");
      if (!isPlace || end == rest.npos) throw Framework::FormatError();
      const bool hasPattern = end > 3;
      text += argument(hasPattern ? rest.substr(3, end - 3) : "");
      at += end + 1;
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
  const auto translate = [](const char* term, char separator) {
    return Localization::HasTerm(term) ? Localization::Translate(term) : std::string(1, separator);
  };

  std::string text;
  for (const char sign : number) {
    if (sign == ',') {
      text += translate("number_group_separator", sign);
    } else if (sign == '.') {
      text += translate("number_decimal_separator", sign);
    } else {
      text += sign;
    }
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
