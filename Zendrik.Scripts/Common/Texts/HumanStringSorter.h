#pragma once

#include <string_view>

namespace Zendrik::Game::HumanStringSorter {

// Orders texts as people do: "item2" before "item10". Blanks don't count, letters are compared by the rules of the
// player's country, and a text comes after those that go on where it ends ("a" after "a1"). Gives -1, 0 or 1.
int InnerCompare(std::string_view x, std::string_view y);

}  // namespace Zendrik::Game::HumanStringSorter
