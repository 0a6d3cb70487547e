#include "Orvane.Local.Shared/Chat/ChatText.h"

#include <algorithm>

#include "Orvane.Framework/Text/Utf8.h"

namespace Zendrik::Shared::ChatText {
namespace {

struct CharacterRange {
  char32_t First, Last;
};

template <std::size_t Count>
bool IsIn(const CharacterRange (&ranges)[Count], char32_t character) {
  return std::ranges::any_of(
      ranges, [=](const CharacterRange& range) { return character >= range.First && character <= range.Last; });
}

// Characters that control how text is shown, such as line breaks and marks for the direction of writing.
constexpr CharacterRange Controls[] = {{0, 0x1F},        {0x7F, 0x9F},     {0x61C, 0x61C},    {0x200E, 0x200F},
                                       {0x2028, 0x202E}, {0x2066, 0x2069}, {0xE0001, 0xE0001}};

// Characters that can't be seen, such as the soft hyphen (0xAD). Those that IsWhiteSpace knows aren't in this list.
constexpr CharacterRange Unseen[] = {{0xAD, 0xAD},     {0x34F, 0x34F},     {0x115F, 0x1160},   {0x17B4, 0x17B5},
                                     {0x180B, 0x180F}, {0x200B, 0x200D},   {0x2060, 0x206F},   {0x2800, 0x2800},
                                     {0x3164, 0x3164}, {0xFE00, 0xFE0F},   {0xFEFF, 0xFEFF},   {0xFFA0, 0xFFA0},
                                     {0xFFF0, 0xFFF8}, {0x1BCA0, 0x1BCA3}, {0x1D173, 0x1D17A}, {0xE0000, 0xE0FFF}};

}  // namespace

bool IsControl(char32_t character) {
  return IsIn(Controls, character);
}

bool IsReadable(std::string_view line) {
  bool hasVisibleCharacter = false;
  while (!line.empty()) {
    const char32_t character = Framework::TakeCharacter(line);  // also removes it from the line
    if (IsControl(character)) return false;
    const bool isVisible = !Framework::IsWhiteSpace(character) && !IsIn(Unseen, character);
    if (isVisible) hasVisibleCharacter = true;
  }
  return hasVisibleCharacter;
}

}  // namespace Zendrik::Shared::ChatText
