#include "Orvane.Local.Shared/Names/NicknameValidator.h"

#include "Orvane.Framework/Text/Utf8.h"

namespace Zendrik::Shared::NicknameValidator {
namespace {

bool IsAllowed(char32_t c) {
  const auto isFrom = [c](char32_t first, char32_t last) { return c >= first && c <= last; };
  return isFrom('a', 'z') || isFrom('A', 'Z') || isFrom('0', '9') || isFrom(0xC0, 0x17F) ||  // Latin
         isFrom(0x1E00, 0x1EFF) || isFrom(0x400, 0x52F) ||                                   // Vietnamese, Cyrillic
         c == '_' || c == '.' || c == '(' || c == ')' || c == '-' || Framework::IsWhiteSpace(c);
}

}  // namespace

bool IsMinNameLengthValid(std::string_view name) {
  return Framework::Utf16Length(name) > 2;
}

bool IsNicknameRegexValid(std::string_view name) {
  const std::string text = Framework::DecodeUtf8(name);
  for (std::string_view rest = text; !rest.empty();) {
    if (!IsAllowed(Framework::TakeCharacter(rest))) return false;
  }
  return !text.empty();
}

std::string TrimSpaces(std::string_view name) {
  const std::string text = Framework::DecodeUtf8(name);
  std::string trimmed;
  bool isSpace = false;
  for (std::string_view rest = text; !rest.empty();) {
    const char32_t character = Framework::TakeCharacter(rest);
    if (Framework::IsWhiteSpace(character)) {
      isSpace = !trimmed.empty();
    } else {
      if (isSpace) trimmed += ' ';
      isSpace = false;
      Framework::AppendCharacter(trimmed, character);
    }
  }
  return trimmed;
}

std::string SanitizeNickname(std::string_view name) {
  const std::string trimmed = TrimSpaces(name);
  std::string sanitized;
  for (std::string_view rest = trimmed; !rest.empty();) {
    const char32_t character = Framework::TakeCharacter(rest);
    if (IsAllowed(character)) {
      Framework::AppendCharacter(sanitized, character);
    } else {
      sanitized.append(character > 0xFFFF ? 2 : 1, '*');
    }
  }
  return sanitized;
}

}  // namespace Zendrik::Shared::NicknameValidator
