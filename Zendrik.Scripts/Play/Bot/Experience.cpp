/*
 * Keeps one count per event name in a map, where a zero entry marks an event that is expected but
 * hasn't happened yet.
 */
#include "Zendrik.Scripts/Play/Bot/Experience.h"

#include <fmt/format.h>

namespace Zendrik::Game {

int Experience::operator[](std::string_view what) const {
  // Looks up without inserting, because a new zero entry would turn up in Missing.
  const auto found = _counts.find(what);
  return found == _counts.end() ? 0 : found->second;
}

std::vector<std::string> Experience::Missing() const {
  std::vector<std::string> names;
  for (const auto& [name, count] : _counts) {
    if (count == 0) names.push_back(name);
  }
  return names;
}

std::string Experience::ToString() const {
  std::string lines;
  for (const auto& [name, count] : _counts) lines += fmt::format("{:7} {}\n", count, name);
  return lines;
}

}  // namespace Zendrik::Game
