/*
 * Checks and cleans players' names, one Unicode character at a time. IsAllowedInName is the one
 * list of permitted characters, shared by the check and by SanitizeNickname, so both change
 * together. SanitizeNickname starts with TrimSpaces, while the two checks take the name as it is,
 * with its outer spaces.
 */
#include "Orvane.Local.Shared/Names/NicknameValidator.h"

#include "Orvane.Framework/Text/Utf8.h"

namespace Zendrik::Shared::NicknameValidator {
namespace {

bool IsAllowedInName(char32_t c) {
  const auto isBetween = [c](char32_t first, char32_t last) { return c >= first && c <= last; };
  const bool isLatin = isBetween('a', 'z') || isBetween('A', 'Z');
  const bool isLatinWithAccent = isBetween(0xC0, 0x17F) || isBetween(0x1E00, 0x1EFF);
  const bool isCyrillic = isBetween(0x400, 0x52F);
  const bool isDigit = isBetween('0', '9');
  const bool isMark = c == '_' || c == '.' || c == '(' || c == ')' || c == '-';
  return isLatin || isLatinWithAccent || isCyrillic || isDigit || isMark || Framework::IsWhiteSpace(c);
}

}  // namespace

bool IsMinNameLengthValid(std::string_view name) {
  // Counts UTF-16 units: "Jo" has 2 and fails, but "J" with an emoji above U+FFFF has 1 + 2 = 3
  // and passes.
  return Framework::Utf16Length(name) > 2;
}

bool IsNicknameRegexValid(std::string_view name) {
  const std::string text = Framework::DecodeUtf8(name);  // broken bytes become U+FFFD, which isn't allowed
  for (std::string_view rest = text; !rest.empty();) {
    if (!IsAllowedInName(Framework::TakeCharacter(rest))) return false;
  }
  return !text.empty();
}

std::string TrimSpaces(std::string_view name) {
  const std::string validText = Framework::DecodeUtf8(name);
  std::string trimmed;
  bool needsSpace = false;  // before the next word
  for (std::string_view rest = validText; !rest.empty();) {
    const char32_t character = Framework::TakeCharacter(rest);
    if (Framework::IsWhiteSpace(character)) {
      // White space is only remembered here and written before the next word, so a run of it
      // becomes one space and none is left at the end.
      needsSpace = !trimmed.empty();  // there is none before the first word
      continue;
    }
    if (needsSpace) trimmed += ' ';
    needsSpace = false;
    Framework::AppendCharacter(trimmed, character);
  }
  return trimmed;
}

// The result can still fail IsNicknameRegexValid, because '*' isn't an allowed character.
std::string SanitizeNickname(std::string_view name) {
  const std::string trimmed = TrimSpaces(name);
  std::string sanitized;
  for (std::string_view rest = trimmed; !rest.empty();) {
    const char32_t character = Framework::TakeCharacter(rest);
    if (IsAllowedInName(character)) {
      Framework::AppendCharacter(sanitized, character);
    } else {
      // Two stars keep the UTF-16 length that IsMinNameLengthValid measures.
      const bool countsAsTwo = character > 0xFFFF;  // in the length of a name, as emoji do
      sanitized += countsAsTwo ? "**" : "*";
    }
  }
  return sanitized;
}

}  // namespace Zendrik::Shared::NicknameValidator
