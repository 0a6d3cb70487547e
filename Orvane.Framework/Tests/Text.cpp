/*
 * Pins down the edges: the values at which EnumName changes from names to plain numbers, and the
 * characters at which UTF-8 changes its length.
 */
#include <gtest/gtest.h>

#include "Orvane.Framework/Text/EnumName.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Framework {
namespace {

enum class Color { None = -1, Red = 1, Last = 63, Beyond = 64 };

TEST(EnumName, IsTheMembersOrTheNumber) {
  EXPECT_EQ(EnumName(Color::Red), "Red");
  EXPECT_EQ(EnumName(Color::Last), "Last");
  // 64 is one past the last value that is searched, and Color has no DeclareFarMembers, so the
  // number comes out.
  EXPECT_EQ(EnumName(Color::Beyond), "64");
  EXPECT_EQ(EnumName(static_cast<Color>(7)), "7");
  EXPECT_EQ(EnumName(static_cast<Color>(-2)), "-2");
  EXPECT_EQ(EnumFromName<Color>(EnumName(Color::None)), Color::None);
}

TEST(Utf8, CharactersAreTakenAndAppended) {
  std::u32string characters;
  for (const char32_t edge : {0x0, 0x7F, 0x80, 0x7FF, 0x800, 0xFFFD, 0x10000, 0x10FFFF}) characters += edge;
  std::string text;
  for (const char32_t character : characters) AppendCharacter(text, character);
  EXPECT_TRUE(IsValidUtf8(text));
  // Two edges for each length, from one byte to four.
  EXPECT_EQ(text.size(), 1u + 1 + 2 + 2 + 3 + 3 + 4 + 4);
  std::u32string taken;
  for (std::string_view rest = text; !rest.empty();) taken += TakeCharacter(rest);
  EXPECT_EQ(taken, characters);
}

}  // namespace
}  // namespace Framework
