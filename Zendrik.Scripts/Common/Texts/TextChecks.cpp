#include "Zendrik.Scripts/Common/Texts/TextChecks.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Text/Utf8.h"

namespace Zendrik::Game::TextHelper {
namespace {

char32_t ValidateSyncInput(std::u32string_view badSymbols, const Engine::IFont& font, std::string_view text,
                           std::size_t charIndex, char32_t addedChar) {
  if (charIndex == 0 && (addedChar == U' ' || !text.empty())) return 0;
  if (badSymbols.find(addedChar) != badSymbols.npos) return 0;
  return CorrectChar(font, addedChar, true);
}

std::string Clean(const Engine::IFont& font, std::string_view text) {
  std::string clean;
  while (!text.empty()) Framework::AppendCharacter(clean, CorrectChar(font, Framework::TakeCharacter(text)));
  for (const std::string_view removed : {"\\n", "\n", "\\r", "\r", "\\t", "\t"}) clean = StringReplace(clean, removed);
  return clean;
}

std::string TrimEnd(std::string_view text) {
  std::size_t end = 0;
  for (std::string_view rest = text; !rest.empty();) {
    if (!Framework::IsWhiteSpace(Framework::TakeCharacter(rest))) end = text.size() - rest.size();
  }
  return std::string(text.substr(0, end));
}

}  // namespace

char32_t CorrectChar(const Engine::IFont& font, char32_t addedChar, bool searchFallbacks) {
  return font.HasCharacter(addedChar, searchFallbacks) ? addedChar : 0;
}

char32_t ValidateSyncNameInput(const Engine::IFont& font, std::string_view text, std::size_t charIndex,
                               char32_t addedChar) {
  return ValidateSyncInput(U" \t\r\n", font, text, charIndex, addedChar);
}

char32_t ValidateSyncTextInput(const Engine::IFont& font, std::string_view text, std::size_t charIndex,
                               char32_t addedChar) {
  return ValidateSyncInput(U"\t\r\n", font, text, charIndex, addedChar);
}

std::string CorrectString(const Engine::IFont& font, std::string_view baseString) {
  std::string clean = Clean(font, baseString);
  const auto blanks = static_cast<std::size_t>(std::ranges::count(clean, ' '));
  return blanks == baseString.size() ? std::string() : clean;
}

std::string CorrectName(const Engine::IFont& font, std::string_view baseString) {
  std::string name = Clean(font, baseString);
  std::erase(name, ' ');
  return TrimEnd(name);
}

std::string CorrectClanName(const Engine::IFont& font, std::string_view baseString) {
  return TrimEnd(FilterSpaces(Clean(font, baseString)));
}

std::string StringReplace(std::string_view text, std::string_view removed) {
  std::string result;
  for (const char c : text) {
    result += c;
    if (result.ends_with(removed)) result.resize(result.size() - removed.size());
  }
  return result;
}

std::string FilterSpaces(std::string_view text) {
  std::string result;
  bool isInSpace = false;
  while (!text.empty()) {
    const char32_t character = Framework::TakeCharacter(text);
    const bool isSpace = Framework::IsWhiteSpace(character);
    if (!isSpace) {
      Framework::AppendCharacter(result, character);
    } else if (!isInSpace) {
      result += ' ';
    }
    isInSpace = isSpace;
  }
  return result;
}

std::string ParseEmoji(std::string_view emojiSpriteName) {
  return fmt::format("<sprite name=\"{}\">", emojiSpriteName);
}

}  // namespace Zendrik::Game::TextHelper

namespace Zendrik::Game::TextBeautifyHelper {

std::string Beautify(const Engine::IFont& font, std::string_view text) {
  std::string result;
  while (!text.empty()) {
    const std::string_view rest = text;
    const char32_t character = Framework::TakeCharacter(text);
    if (font.HasCharacter(character)) {
      result += rest.substr(0, rest.size() - text.size());
    } else {
      result.append(character > 0xFFFF ? 2 : 1, '*');
    }
  }
  return result;
}

char32_t Beautify(const Engine::IFont& font, char32_t character) {
  return font.HasCharacter(character) ? character : U'*';
}

}  // namespace Zendrik::Game::TextBeautifyHelper
