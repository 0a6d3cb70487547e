#include <gtest/gtest.h>

#include "Orvane.Framework/Text/EnumName.h"

namespace Framework {
namespace {

enum class Color { Red = 1, Last = 63, Beyond = 64 };

TEST(EnumName, IsTheMembersOrTheNumber) {
  EXPECT_EQ(EnumName(Color::Red), "Red");
  EXPECT_EQ(EnumName(Color::Last), "Last");
  EXPECT_EQ(EnumName(Color::Beyond), "64");
  EXPECT_EQ(EnumName(static_cast<Color>(7)), "7");
  EXPECT_EQ(EnumName(static_cast<Color>(-1)), "-1");
}

}  // namespace
}  // namespace Framework
