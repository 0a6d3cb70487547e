#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// All texts are UTF-8. But some limits count how long a text would be in UTF-16, where most characters count as 1 and
// an emoji as 2.
namespace Framework {

std::size_t Utf16Length(std::string_view text);
// Returns as many whole characters as fit into this length, counted in UTF-16. The text must be valid.
std::string_view CutToUtf16Length(std::string_view text, std::size_t maxLength);

bool IsValidUtf8(std::string_view bytes);

// Each broken part of a text from outside becomes the character U+FFFD.
std::string DecodeUtf8(std::string_view bytes);

// Removes the first character of a text, and returns it. The text must be valid, and must not be empty.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);
bool IsWhiteSpace(char32_t character);

}  // namespace Framework
