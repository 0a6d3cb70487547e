#pragma once

#include <string>
#include <string_view>

// What players may call themselves.
namespace Zendrik::Shared::NicknameValidator {

bool IsMinNameLengthValid(std::string_view name);
// Only letters of the game's languages, digits, white space and a few marks; one of them at least.
bool IsNicknameRegexValid(std::string_view name);
// Single blanks between the words, and none around them.
std::string TrimSpaces(std::string_view name);
// The same, with '*' for whatever isn't allowed.
std::string SanitizeNickname(std::string_view name);

}  // namespace Zendrik::Shared::NicknameValidator
