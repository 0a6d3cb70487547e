#include "Zendrik.Scripts/Common/Texts/Casing.h"

namespace Zendrik::Game {

std::string CamelToSnakeCase(std::string_view text) {
  const auto isUpper = [&](std::size_t at) { return at < text.size() && text[at] >= 'A' && text[at] <= 'Z'; };
  const auto isLower = [&](std::size_t at) { return at < text.size() && text[at] >= 'a' && text[at] <= 'z'; };
  std::string snake;
  for (std::size_t at = 0; at < text.size(); ++at) {
    snake += isUpper(at) ? static_cast<char>(text[at] - 'A' + 'a') : text[at];
    if (isUpper(at + 1) && (isLower(at) || isLower(at + 2))) snake += '_';
  }
  return snake;
}

}  // namespace Zendrik::Game
