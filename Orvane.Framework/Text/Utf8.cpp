#include "Orvane.Framework/Text/Utf8.h"

#include <algorithm>
#include <cstdint>

#include "Orvane.Framework/Text/Words.h"

namespace Framework {
namespace {

// The length of the valid sequence at the start of the bytes; 0 when there is none. "skip" is then how many bytes the
// broken sequence takes.
std::size_t SequenceLength(std::string_view bytes, std::size_t& skip) {
  const auto at = [&](std::size_t i) { return static_cast<std::uint8_t>(bytes[i]); };
  const std::uint8_t first = at(0);
  skip = 1;
  if (first < 0x80) return 1;
  if (first < 0xC2 || first > 0xF4) return 0;
  const std::size_t length = first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
  std::uint8_t low = 0x80, high = 0xBF;
  if (first == 0xE0) low = 0xA0;
  if (first == 0xED) high = 0x9F;
  if (first == 0xF0) low = 0x90;
  if (first == 0xF4) high = 0x8F;
  for (; skip < length; ++skip) {
    if (skip >= bytes.size() || at(skip) < low || at(skip) > high) return 0;
    low = 0x80, high = 0xBF;
  }
  return length;
}

// How many bytes from the start on are valid.
std::size_t ValidLength(std::string_view bytes) {
  std::size_t valid = 0;
  std::size_t skip = 0;
  while (valid < bytes.size()) {
    const std::size_t length = SequenceLength(bytes.substr(valid), skip);
    if (length == 0) break;
    valid += length;
  }
  return valid;
}

}  // namespace

std::size_t Utf16Length(std::string_view text) {
  std::size_t length = 0;
  for (const char c : text) {
    const auto byte = static_cast<std::uint8_t>(c);
    length += (byte & 0xC0) != 0x80;  // one for each character,
    length += byte >= 0xF0;           // two for those beyond the first 65,536
  }
  // No unit of a valid text takes more than three bytes, so a broken one can't pass for shorter than it is.
  return std::max(length, (text.size() + 2) / 3);
}

std::string_view CutToUtf16Length(std::string_view text, std::size_t maxLength) {
  std::string_view rest = text;
  for (std::size_t length = 0; !rest.empty();) {
    std::string_view next = rest;
    length += TakeCharacter(next) < 0x10000 ? 1 : 2;
    if (length > maxLength) break;
    rest = next;
  }
  return text.substr(0, text.size() - rest.size());
}

bool IsValidUtf8(std::string_view bytes) {
  // Most texts are plain ASCII.
  constexpr std::uint64_t high = 0x8080808080808080;
  while (bytes.size() > 8 && (LoadWord(bytes) & high) == 0) bytes.remove_prefix(8);
  if (bytes.size() <= 8 && (LoadWord(bytes) & high) == 0) return true;
  return ValidLength(bytes) == bytes.size();
}

std::string DecodeUtf8(std::string_view bytes) {
  const std::size_t valid = ValidLength(bytes);
  std::size_t skip = 0;
  std::string text(bytes.substr(0, valid));
  for (bytes.remove_prefix(valid); !bytes.empty();) {
    const std::size_t length = SequenceLength(bytes, skip);
    if (length == 0) {
      text += "\xEF\xBF\xBD";
      bytes.remove_prefix(skip);
    } else {
      text += bytes.substr(0, length);
      bytes.remove_prefix(length);
    }
  }
  return text;
}

char32_t TakeCharacter(std::string_view& text) {
  const auto first = static_cast<std::uint8_t>(text.front());
  const int more = (first >= 0xC0) + (first >= 0xE0) + (first >= 0xF0);
  char32_t character = more == 0 ? first : first & (0x3F >> more);
  text.remove_prefix(1);
  for (int i = 0; i < more && !text.empty(); ++i, text.remove_prefix(1)) {
    character = character << 6 | (static_cast<std::uint8_t>(text.front()) & 0x3F);
  }
  return character;
}

void AppendCharacter(std::string& text, char32_t character) {
  const int more = (character >= 0x80) + (character >= 0x800) + (character >= 0x10000);
  if (more == 0) {
    text += static_cast<char>(character);
    return;
  }
  text += static_cast<char>((0x7F80 >> more & 0xFF) | character >> 6 * more);
  for (int left = more - 1; left >= 0; --left) text += static_cast<char>(0x80 | (character >> 6 * left & 0x3F));
}

bool IsWhiteSpace(char32_t character) {
  constexpr std::u32string_view others = U" \u0085\u00A0\u1680\u2028\u2029\u202F\u205F\u3000";
  return (character >= 9 && character <= 13) || (character >= 0x2000 && character <= 0x200A) ||
         others.find(character) != others.npos;
}

}  // namespace Framework
