#include "Zendrik.Scripts/Common/Texts/TextChecks.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Text/Utf8.h"

namespace Zendrik::Game::TextHelper {
namespace {

// Called when the player types a character, which would be inserted at `charIndex`.
char32_t ValidateSyncInput(std::u32string_view badSymbols, const Engine::IFont& font, std::string_view text,
                           std::size_t charIndex, char32_t addedChar) {
  // What is typed first stays the beginning of the text: it can't be a space, and nothing can be put in front of it.
  const bool isAtBeginning = charIndex == 0;
  if (isAtBeginning && addedChar == U' ') return 0;
  if (isAtBeginning && !text.empty()) return 0;

  if (badSymbols.find(addedChar) != badSymbols.npos) return 0;
  return CorrectChar(font, addedChar, /*searchFallbacks=*/true);  // returns 0 if the font can't show the character
}

// Removes line breaks and tabs from a text, and replaces each character that the font can't show by a zero byte.
std::string Clean(const Engine::IFont& font, std::string_view text) {
  std::string clean;
  while (!text.empty()) {
    const char32_t character = Framework::TakeCharacter(text);        // also removes it from `text`
    Framework::AppendCharacter(clean, CorrectChar(font, character));  // 0 if the font lacks it
  }

  // Line breaks and tabs are also removed if the player has typed them as a backslash and a letter.
  for (const std::string_view removed : {"\\n", "\n", "\\r", "\r", "\\t", "\t"}) clean = StringReplace(clean, removed);
  return clean;
}

std::string TrimEnd(std::string_view text) {
  // After the loop, `end` is the place behind the last character that isn't a space.
  std::size_t end = 0;
  std::string_view rest = text;
  while (!rest.empty()) {
    const char32_t character = Framework::TakeCharacter(rest);  // also removes it from `rest`
    if (!Framework::IsWhiteSpace(character)) end = text.size() - rest.size();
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
  const auto spaces = static_cast<std::size_t>(std::ranges::count(clean, ' '));
  const bool isOnlySpaces = spaces == baseString.size();
  return isOnlySpaces ? std::string() : clean;
}

std::string CorrectName(const Engine::IFont& font, std::string_view baseString) {
  std::string name = Clean(font, baseString);
  std::erase(name, ' ');
  return TrimEnd(name);  // also removes other kinds of spaces at the end, such as no-break spaces
}

std::string CorrectClanName(const Engine::IFont& font, std::string_view baseString) {
  return TrimEnd(FilterSpaces(Clean(font, baseString)));
}

std::string StringReplace(std::string_view text, std::string_view removed) {
  // "aabb" without "ab" is an empty text, because what is left of it is "ab" again.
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

// Replaces the characters that the font doesn't have by asterisks.
std::string Beautify(const Engine::IFont& font, std::string_view text) {
  std::string result;
  while (!text.empty()) {
    const std::string_view before = text;
    const char32_t character = Framework::TakeCharacter(text);  // also removes it from `text`
    const std::string_view bytes = before.substr(0, before.size() - text.size());
    if (font.HasCharacter(character)) {
      result += bytes;
    } else {
      // An emoji becomes two asterisks, because it consists of two units in UTF-16.
      const bool hasTwoUnits = character > 0xFFFF;
      result.append(hasTwoUnits ? 2 : 1, '*');
    }
  }
  return result;
}

char32_t Beautify(const Engine::IFont& font, char32_t character) {
  return font.HasCharacter(character) ? character : U'*';
}

}  // namespace Zendrik::Game::TextBeautifyHelper
