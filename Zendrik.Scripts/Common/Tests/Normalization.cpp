/*
 * Checks the progress of a value between two limits: it is clamped to 0 and 1, and extreme limits
 * must not overflow.
 */
#include "Zendrik.Scripts/Common/Numbers/Normalization.h"

#include <gtest/gtest.h>

#include <limits>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Game {
namespace {

TEST(Normalization, ProgressGoesFromLeastToGreatest) {
  constexpr auto least = std::numeric_limits<std::int64_t>::min(), greatest = std::numeric_limits<std::int64_t>::max();
  const struct {
    std::int64_t Current, Min, Max;
    float Progress;
  } cases[] = {{5, 0, 10, 0.5},
               {-3, 0, 10, 0},
               {15, 0, 10, 1},
               {7, 7, 7, 1},
               {6, 7, 7, 0},
               {0, -5, 5, 0.5},
               {0, least, greatest, 0.5},
               {greatest, least, greatest, 1}};
  for (const auto& [current, min, max, progress] : cases) {
    EXPECT_EQ(Normalization::CalculateNormalizedProgress(current, min, max), progress) << current;
  }
  // A minimum above the maximum is an error, unlike equal limits.
  EXPECT_THROW(Normalization::CalculateNormalizedProgress(0, 1, 0), Framework::ArgumentRangeError);
}

}  // namespace
}  // namespace Zendrik::Game
