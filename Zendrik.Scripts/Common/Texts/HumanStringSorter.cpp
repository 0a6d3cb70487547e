#include "Zendrik.Scripts/Common/Texts/HumanStringSorter.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <locale>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

namespace Zendrik::Game::HumanStringSorter {
namespace {

bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}

// Texts and numbers in turn, texts first and last, be they empty.
std::vector<std::string> Split(std::string_view text) {
  std::vector<std::string> parts(1);
  for (const char c : text) {
    if (c == ' ') continue;
    const bool isInNumber = parts.size() % 2 == 0;
    if (IsDigit(c) != isInNumber) parts.emplace_back();
    parts.back() += c;
  }
  if (parts.size() % 2 == 0) parts.emplace_back();
  return parts;
}

std::optional<std::int32_t> ToNumber(const std::string& part) {
  std::int32_t number = 0;
  const char* const end = part.data() + part.size();
  const auto [rest, error] = std::from_chars(part.data(), end, number);
  return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

// The system may name a country that isn't installed.
std::locale Country() {
  try {
    return std::locale("");
  } catch (const std::runtime_error&) {
    return std::locale::classic();
  }
}

int Compare(const std::string& x, const std::string& y) {
  const auto first = ToNumber(x), second = ToNumber(y);
  if (first && second) return (*first > *second) - (*first < *second);
  static const std::locale country = Country();
  return std::use_facet<std::collate<char>>(country).compare(x.data(), x.data() + x.size(), y.data(),
                                                             y.data() + y.size());
}

}  // namespace

int InnerCompare(std::string_view x, std::string_view y) {
  const auto first = Split(x), second = Split(y);
  const auto [a, b] = std::ranges::mismatch(first, second);
  if (a != first.end() && b != second.end()) return Compare(*a, *b);
  return (first.size() < second.size()) - (first.size() > second.size());
}

}  // namespace Zendrik::Game::HumanStringSorter
