#pragma once

#include <string_view>

namespace Zendrik::Game::HumanStringSorter {

// Compares two texts as people would sort them, with "item2" before "item10". Spaces are ignored, and letters are
// compared by the rules of the device's language. A text comes after those that go on with a number: "a" after "a1".
int InnerCompare(std::string_view x, std::string_view y);

}  // namespace Zendrik::Game::HumanStringSorter
