/*
 * Turns texts into truth values and numbers without regard to the locale. Each function first
 * trims the blanks; the numbers then go through ParseNumber, which demands that the whole text is
 * used up. ParseDouble removes the commas before that.
 */
#include "Orvane.Framework/Text/Parse.h"

#include <algorithm>
#include <charconv>
#include <string>

namespace Framework {
namespace {

constexpr bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view space = " \t\n\v\f\r";
  const std::size_t first = text.find_first_not_of(space);
  // Nothing but blanks: the empty result is then refused by each of the parsers.
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(space) - first + 1);
}

// `word` has only small letters, but the text may have capitals.
bool IsWord(std::string_view text, std::string_view word) {
  // equal also compares the lengths, so "tru" and "truest" don't match "true".
  return std::ranges::equal(text, word, [](char character, char small) {
    const char capital = small - 'a' + 'A';
    return character == small || character == capital;
  });
}

template <class T>
std::errc ParseNumber(std::string_view text, T& value) {
  // std::from_chars doesn't allow a "+", so it is taken off here. "+-5" isn't a number.
  if (text.starts_with('+')) {
    text.remove_prefix(1);
    if (text.starts_with('-')) return std::errc::invalid_argument;
  }

  const char* const end = text.data() + text.size();
  // A separate variable, so that `value` stays untouched on failure.
  T number{};
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  const bool isAllRead = rest == end;
  // std::from_chars stops at the first character that doesn't fit: "4x" leaves the "x" and is
  // refused. A number that is too large is still read to its end, so its result_out_of_range gets
  // through. An empty text passes this line, but has invalid_argument as its error.
  if (!isAllRead) return std::errc::invalid_argument;
  if (error == std::errc()) value = number;
  return error;
}

}  // namespace

std::errc ParseBool(std::string_view text, bool& value) {
  text = Trim(text);
  const bool isTrue = IsWord(text, "true");
  const bool isFalse = IsWord(text, "false");
  if (!isTrue && !isFalse) return std::errc::invalid_argument;
  value = isTrue;
  return std::errc();  // no error
}

std::errc ParseLong(std::string_view text, std::int64_t& value) {
  return ParseNumber(Trim(text), value);
}

// For instance "-1,234.5e2".
std::errc ParseDouble(std::string_view text, double& value) {
  text = Trim(text);

  // Copies the number without its commas. Words such as "inf", which std::from_chars would take, are refused.
  std::string withoutCommas;
  bool isBeforePoint = true;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char character = text[i];
    const bool isBehindDigit = i > 0 && (IsDigit(text[i - 1]) || text[i - 1] == ',');
    // "1,000.5e1" becomes "1000.5e1", which is 10005. A comma at the start or after the point
    // isn't skipped here, so the check below refuses it, as in "1.5,0".
    if (character == ',' && isBeforePoint && isBehindDigit) continue;

    const bool isExponent = character == 'e' || character == 'E';
    const bool isSign = character == '+' || character == '-';
    const bool isPoint = character == '.';
    // This looks only at which characters occur. Whether signs, points and exponents stand in the
    // right places is left to ParseNumber.
    if (!IsDigit(character) && !isExponent && !isSign && !isPoint) return std::errc::invalid_argument;
    if (isExponent || isPoint) isBeforePoint = false;
    withoutCommas += character;
  }
  return ParseNumber<double>(withoutCommas, value);
}

}  // namespace Framework
