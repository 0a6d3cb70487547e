#pragma once

#include <string_view>

namespace Zendrik::Game::HumanStringSorter {

// Compares two texts as people would sort them, with "item2" before "item10". Spaces are ignored, and letters are
// compared by the rules of the player's language. A text comes after those that begin with it: "a" after "a1".
int InnerCompare(std::string_view x, std::string_view y);

}  // namespace Zendrik::Game::HumanStringSorter
