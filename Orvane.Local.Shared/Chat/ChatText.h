#pragma once

#include <string_view>

// What players may write to each other.
namespace Zendrik::Shared::ChatText {

// Breaks the line, turns it round, or controls a terminal: it is no part of a text.
bool IsControl(char32_t character);
// Has one character at least that can be seen, and none that controls.
bool IsReadable(std::string_view line);

}  // namespace Zendrik::Shared::ChatText
