#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Zendrik::Game {

std::string_view Trimmed(std::string_view text);
// Reads a list that has one entry on each line. Empty lines, and spaces around the entries, are left out.
std::vector<std::string> EntriesOf(std::string_view text);

}  // namespace Zendrik::Game
