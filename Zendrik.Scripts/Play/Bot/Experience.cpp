#include "Zendrik.Scripts/Play/Bot/Experience.h"

#include <fmt/format.h>

#include "Orvane.Framework/Text/EnumName.h"

namespace Zendrik::Game {

std::vector<std::string> Experience::Missing() const {
  std::vector<std::string> names;
  for (std::size_t i = 0; i < _counts.size(); ++i) {
    if (_counts[i] == 0) names.emplace_back(Framework::EnumName(static_cast<Happening>(i)));
  }
  return names;
}

std::string Experience::ToString() const {
  std::string lines;
  for (std::size_t i = 0; i < _counts.size(); ++i) {
    lines += fmt::format("{:7} {}\n", _counts[i], Framework::EnumName(static_cast<Happening>(i)));
  }
  return lines;
}

}  // namespace Zendrik::Game
