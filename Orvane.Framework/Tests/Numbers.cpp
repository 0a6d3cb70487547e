/*
 * Checks that ToInteger cuts towards zero, stops at the limits of the target type and turns NaN
 * into 0, where a plain cast would be undefined.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Framework {
namespace {

TEST(Convert, DoubleToIntegerIsDefinedForEveryInput) {
  constexpr auto max = std::numeric_limits<std::int64_t>::max();
  constexpr auto min = std::numeric_limits<std::int64_t>::min();
  const std::pair<double, std::int64_t> cases[] = {
      {1.9, 1},        {-1.9, -1},       {0x1p63, max},     {-0x1p63, min},
      {INFINITY, max}, {-INFINITY, min}, {std::nan(""), 0}, {0x1.fffffffffffffp62, 0x7FFFFFFFFFFFFC00},
  };
  // The last case is the largest double below 2^63, which is 2^63 - 1024 and must not be clamped.
  for (const auto& [value, expected] : cases) EXPECT_EQ(ToInteger(value), expected) << value;
  EXPECT_EQ(ToInteger<std::int32_t>(-2147483648.5), std::numeric_limits<std::int32_t>::min());
  EXPECT_EQ(ToInteger<std::int32_t>(2147483647.5), std::numeric_limits<std::int32_t>::max());
}

}  // namespace
}  // namespace Framework
