#pragma once

#include <string>
#include <string_view>

// The rules for players' names.
namespace Zendrik::Shared::NicknameValidator {

// Returns whether the name has at least 3 characters. Some rare characters, such as emoji, count as 2.
bool IsMinNameLengthValid(std::string_view name);
// Allowed are Latin and Cyrillic letters, digits, white space, and "_.()-". An empty name isn't valid.
bool IsNicknameRegexValid(std::string_view name);
// Returns the name with single spaces between its words, and none at the ends: "  Jo   Hn " gives "Jo Hn".
std::string TrimSpaces(std::string_view name);
// Does the same as TrimSpaces, and replaces characters that aren't allowed with '*': "a@b" gives "a*b".
std::string SanitizeNickname(std::string_view name);

}  // namespace Zendrik::Shared::NicknameValidator
