#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Zendrik::Game {

std::string_view Trimmed(std::string_view text);
// Of a list with one entry on each line: without the white space around them, and without empty lines.
std::vector<std::string> EntriesOf(std::string_view text);

}  // namespace Zendrik::Game
