/*
 * Splits a text into trimmed copies of its lines and leaves out blank ones.
 */
#include "Zendrik.Scripts/Common/Texts/TextLines.h"

#include <algorithm>

namespace Zendrik::Game {

std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view whiteSpace = " \t\r\n\v\f";
  const std::size_t first = text.find_first_not_of(whiteSpace);
  // With white space alone, `first` is npos, and substr would throw.
  if (first == text.npos) return "";
  const std::size_t last = text.find_last_not_of(whiteSpace);
  return text.substr(first, last - first + 1);
}

std::vector<std::string> EntriesOf(std::string_view text) {
  std::vector<std::string> entries;
  while (!text.empty()) {
    // The last line may have no line break.
    const std::size_t lineBreak = text.find('\n');
    // Includes the line break, so that remove_prefix takes it too: "a\n\nb" is cut into lengths 2,
    // 1 and 1.
    const std::size_t length = lineBreak == text.npos ? text.size() : lineBreak + 1;
    const std::string_view entry = Trimmed(text.substr(0, length));
    if (!entry.empty()) entries.emplace_back(entry);
    text.remove_prefix(length);
  }
  return entries;
}

}  // namespace Zendrik::Game
