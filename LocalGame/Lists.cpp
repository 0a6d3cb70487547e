#include "LocalGame/Lists.h"

#include <sstream>
#include <vector>

namespace Zendrik::LocalGame {
namespace {

// Returns the lines of a text, without empty ones and without the blanks at their beginnings.
std::vector<std::string> LinesOf(const char* text) {
  std::vector<std::string> lines;
  std::istringstream stream(text);
  std::string line;
  while (std::getline(stream >> std::ws, line)) lines.push_back(line);
  return lines;
}

}  // namespace

std::span<const std::string> ProfanityRules() {
  static const std::vector<std::string> rules = LinesOf(
#include "LocalGame/ProfanityRules.inc"
  );
  return rules;
}

std::span<const std::string> AvatarHosts() {
  static const std::vector<std::string> hosts = LinesOf(
#include "LocalGame/AvatarHosts.inc"
  );
  return hosts;
}

}  // namespace Zendrik::LocalGame
