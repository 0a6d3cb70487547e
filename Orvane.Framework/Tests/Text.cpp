#include <gtest/gtest.h>

#include "Orvane.Framework/Text/Utf8.h"

namespace Framework {
namespace {

TEST(Text, CharactersAreTakenAndAppended) {
  std::u32string characters;
  for (const char32_t edge : {0x0, 0x7F, 0x80, 0x7FF, 0x800, 0xFFFD, 0x10000, 0x10FFFF}) characters += edge;
  std::string text;
  for (const char32_t character : characters) AppendCharacter(text, character);
  EXPECT_TRUE(IsValidUtf8(text));
  EXPECT_EQ(text.size(), 1u + 1 + 2 + 2 + 3 + 3 + 4 + 4);
  std::u32string taken;
  for (std::string_view rest = text; !rest.empty();) taken += TakeCharacter(rest);
  EXPECT_EQ(taken, characters);
}

}  // namespace
}  // namespace Framework
