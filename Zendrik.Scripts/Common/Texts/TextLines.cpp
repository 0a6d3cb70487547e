#include "Zendrik.Scripts/Common/Texts/TextLines.h"

#include <algorithm>

namespace Zendrik::Game {

std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view whiteSpace = " \t\r\n\v\f";
  const std::size_t first = text.find_first_not_of(whiteSpace);
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(whiteSpace) - first + 1);
}

std::vector<std::string> EntriesOf(std::string_view text) {
  std::vector<std::string> entries;
  while (!text.empty()) {
    const std::size_t end = std::min(text.find('\n'), text.size() - 1) + 1;
    if (const std::string_view entry = Trimmed(text.substr(0, end)); !entry.empty()) entries.emplace_back(entry);
    text.remove_prefix(end);
  }
  return entries;
}

}  // namespace Zendrik::Game
