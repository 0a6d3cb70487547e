#include "Orvane.Framework/Text/Utf8.h"

#include <algorithm>
#include <cstdint>

#include "Orvane.Framework/Text/Words.h"

namespace Framework {
namespace {

// One character of a text in UTF-8, or a part of one, if the text is broken there.
struct Sequence {
  std::size_t Length;
  bool IsValid;
};

// If the first character isn't valid, the length is that of the broken part.
Sequence FirstSequence(std::string_view bytes) {
  const auto at = [&](std::size_t i) { return static_cast<std::uint8_t>(bytes[i]); };
  const std::uint8_t first = at(0);
  if (first < 0x80) return {.Length = 1, .IsValid = true};
  const bool canBeFirst = first >= 0xC2 && first <= 0xF4;
  if (!canBeFirst) return {.Length = 1, .IsValid = false};

  // The first byte of a character tells how many bytes it has.
  std::size_t length = 4;
  if (first < 0xE0) {
    length = 2;
  } else if (first < 0xF0) {
    length = 3;
  }

  // All further bytes are from 0x80 to 0xBF. After some first bytes, only a part of these values is allowed for the
  // second byte, because UTF-8 has no characters for the others.
  std::uint8_t lowest = 0x80, highest = 0xBF;
  if (first == 0xE0) lowest = 0xA0;
  if (first == 0xED) highest = 0x9F;
  if (first == 0xF0) lowest = 0x90;
  if (first == 0xF4) highest = 0x8F;
  for (std::size_t i = 1; i < length; ++i) {
    const bool isAllowed = i < bytes.size() && at(i) >= lowest && at(i) <= highest;
    if (!isAllowed) return {.Length = i, .IsValid = false};
    lowest = 0x80, highest = 0xBF;  // for the third and the fourth byte
  }
  return {.Length = length, .IsValid = true};
}

// Returns how many bytes at the start of the text are valid UTF-8.
std::size_t ValidLength(std::string_view bytes) {
  std::size_t valid = 0;
  while (valid < bytes.size()) {
    const Sequence next = FirstSequence(bytes.substr(valid));
    if (!next.IsValid) break;
    valid += next.Length;
  }
  return valid;
}

}  // namespace

std::size_t Utf16Length(std::string_view text) {
  std::size_t length = 0;
  for (const char c : text) {
    const auto byte = static_cast<std::uint8_t>(c);
    const bool isFirstOfCharacter = (byte & 0xC0) != 0x80;
    const bool isFirstOfFour = byte >= 0xF0;  // a character of four bytes, such as an emoji, counts as 2
    length += isFirstOfCharacter;
    length += isFirstOfFour;
  }
  // Every three bytes count as 1 at least, as in any valid text. Otherwise, a broken text of any size could have the
  // length 0.
  return std::max(length, (text.size() + 2) / 3);
}

std::string_view CutToUtf16Length(std::string_view text, std::size_t maxLength) {
  std::string_view rest = text;
  std::size_t length = 0;
  while (!rest.empty()) {
    std::string_view afterNext = rest;
    const char32_t next = TakeCharacter(afterNext);
    length += next < 0x10000 ? 1 : 2;  // in UTF-16, an emoji takes two units
    if (length > maxLength) break;
    rest = afterNext;
  }
  return text.substr(0, text.size() - rest.size());
}

bool IsValidUtf8(std::string_view bytes) {
  // Most texts have only plain letters, whose highest bit is 0. These are always valid, and eight can be checked at
  // once.
  constexpr std::uint64_t highestBits = 0x8080808080808080;
  while (bytes.size() > 8 && (LoadWord(bytes) & highestBits) == 0) bytes.remove_prefix(8);
  if (bytes.size() <= 8 && (LoadWord(bytes) & highestBits) == 0) return true;
  return ValidLength(bytes) == bytes.size();
}

std::string DecodeUtf8(std::string_view bytes) {
  constexpr std::string_view replacement = "\xEF\xBF\xBD";  // the character U+FFFD
  const std::size_t valid = ValidLength(bytes);
  std::string text(bytes.substr(0, valid));
  bytes.remove_prefix(valid);
  while (!bytes.empty()) {
    const Sequence next = FirstSequence(bytes);
    text += next.IsValid ? bytes.substr(0, next.Length) : replacement;
    bytes.remove_prefix(next.Length);
  }
  return text;
}

char32_t TakeCharacter(std::string_view& text) {
  // In UTF-8, the first byte tells how many more belong to the character: 110xxxxx one, 1110xxxx two, 11110xxx three.
  // Each x is a bit of the character, and each further byte, 10xxxxxx, has six more.
  const auto first = static_cast<std::uint8_t>(text.front());
  const int more = (first >= 0xC0) + (first >= 0xE0) + (first >= 0xF0);
  char32_t character = more == 0 ? first : first & (0x3F >> more);
  text.remove_prefix(1);
  for (int i = 0; i < more && !text.empty(); ++i) {
    character = character << 6 | (static_cast<std::uint8_t>(text.front()) & 0x3F);
    text.remove_prefix(1);
  }
  return character;
}

void AppendCharacter(std::string& text, char32_t character) {
  // How many bytes the character takes besides the first one.
  const int more = (character >= 0x80) + (character >= 0x800) + (character >= 0x10000);
  if (more == 0) {
    text += static_cast<char>(character);
    return;
  }

  // In UTF-8, the first byte tells how many bytes the character has, and has the highest bits of the character. Each of
  // the other bytes has six bits.
  constexpr std::uint32_t firstBytes[] = {0, 0xC0, 0xE0, 0xF0};
  text += static_cast<char>(firstBytes[more] | character >> 6 * more);
  for (int left = more - 1; left >= 0; --left) {
    const std::uint32_t nextSixBits = character >> 6 * left & 0x3F;
    text += static_cast<char>(0x80 | nextSixBits);
  }
}

bool IsWhiteSpace(char32_t character) {
  const bool isTabOrNewLine = character >= 9 && character <= 13;
  const bool isTypographic = character >= 0x2000 && character <= 0x200A;  // spaces of a certain width
  constexpr std::u32string_view others = U" \u0085\u00A0\u1680\u2028\u2029\u202F\u205F\u3000";
  return isTabOrNewLine || isTypographic || others.find(character) != others.npos;
}

}  // namespace Framework
