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
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(space) - first + 1);
}

template <class T>
std::errc ParseNumber(std::string_view text, T& value) {
  if (text.starts_with('+')) {
    text.remove_prefix(1);
    if (text.starts_with('-')) return std::errc::invalid_argument;
  }
  const char* const end = text.data() + text.size();
  T number{};
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  if (rest != end) return std::errc::invalid_argument;
  if (error == std::errc()) value = number;
  return error;
}

}  // namespace

std::errc ParseBool(std::string_view text, bool& value) {
  text = Trim(text);
  const auto is = [text](std::string_view word) {
    return std::ranges::equal(text, word, [](char a, char b) { return a == b || a == b - 'a' + 'A'; });
  };
  if (!is("true") && !is("false")) return std::errc::invalid_argument;
  value = text.size() == 4;
  return {};
}

std::errc ParseLong(std::string_view text, std::int64_t& value) {
  return ParseNumber(Trim(text), value);
}

std::errc ParseDouble(std::string_view text, double& value) {
  text = Trim(text);
  std::string plain;
  bool isWhole = true;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (c == ',' && isWhole && i > 0 && (IsDigit(text[i - 1]) || text[i - 1] == ',')) continue;
    const bool isExponent = c == 'e' || c == 'E';
    if (!IsDigit(c) && !isExponent && c != '.' && c != '+' && c != '-') return std::errc::invalid_argument;
    if (isExponent || c == '.') isWhole = false;
    plain += c;
  }
  return ParseNumber<double>(plain, value);
}

}  // namespace Framework
