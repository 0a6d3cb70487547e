#include "LocalGame/Lists.h"

#include <sstream>
#include <vector>

namespace Zendrik::LocalGame {
namespace {

std::vector<std::string> LinesOf(const char* text) {
  std::vector<std::string> lines;
  std::istringstream stream(text);
  for (std::string line; std::getline(stream >> std::ws, line);) lines.push_back(line);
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
