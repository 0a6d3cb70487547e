#pragma once

#include <string_view>

// Checks what players write to each other.
namespace Zendrik::Shared::ChatText {

// Examples are line breaks, and the marks that make text run from right to left.
bool IsControl(char32_t character);
// Returns whether a player may send this line: it has at least one visible character, and no control characters.
bool IsReadable(std::string_view line);

}  // namespace Zendrik::Shared::ChatText
