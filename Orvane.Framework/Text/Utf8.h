#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Text is UTF-8 everywhere. Where a length or an order counts 16-bit units, it is counted here.
namespace Framework {

std::size_t Utf16Length(std::string_view text);
// The first whole characters of a valid text, up to that length.
std::string_view CutToUtf16Length(std::string_view text, std::size_t maxLength);

bool IsValidUtf8(std::string_view bytes);

// Text from outside: what is no valid UTF-8 becomes U+FFFD.
std::string DecodeUtf8(std::string_view bytes);

// Takes the first character off a valid text that is not empty.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);
// What separates words, in any script.
bool IsWhiteSpace(char32_t character);

}  // namespace Framework
