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

// Splits a text into its numbers and what stands between them, so that numbers can be compared by their value. Every
// second part is a number, and the others may be empty: "item 10" gives "item", "10" and "".
std::vector<std::string> Split(std::string_view text) {
  std::vector<std::string> parts(1);
  for (const char c : text) {
    if (c == ' ') continue;
    const bool isInNumber = parts.size() % 2 == 0;
    if (IsDigit(c) != isInNumber) parts.emplace_back();
    parts.back() += c;
  }

  const bool endsWithNumber = parts.size() % 2 == 0;
  if (endsWithNumber) parts.emplace_back();
  return parts;
}

std::optional<std::int32_t> ToNumber(const std::string& part) {
  std::int32_t number = 0;
  const char* const end = part.data() + part.size();
  const auto [rest, error] = std::from_chars(part.data(), end, number);
  return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

std::locale RulesOfCountry() {
  try {
    return std::locale("");
  } catch (const std::runtime_error&) {
    // The system is set to a country whose rules aren't installed.
    return std::locale::classic();
  }
}

int Compare(const std::string& x, const std::string& y) {
  const auto first = ToNumber(x), second = ToNumber(y);
  if (first && second) {
    if (*first == *second) return 0;
    return *first < *second ? -1 : 1;
  }

  static const std::locale rules = RulesOfCountry();  // such as where "ä" belongs in the alphabet
  return std::use_facet<std::collate<char>>(rules).compare(x.data(), x.data() + x.size(), y.data(),
                                                           y.data() + y.size());
}

}  // namespace

int InnerCompare(std::string_view x, std::string_view y) {
  // Parts with and without digits are compared one by one, so that "item2" comes before "item10".
  const auto first = Split(x), second = Split(y);
  const auto [a, b] = std::ranges::mismatch(first, second);
  if (a != first.end() && b != second.end()) return Compare(*a, *b);

  // The texts are equal, or one is the beginning of the other. Then, unlike in a dictionary, the longer one comes
  // first: "a1" before "a".
  if (first.size() == second.size()) return 0;
  return first.size() > second.size() ? -1 : 1;
}

}  // namespace Zendrik::Game::HumanStringSorter
