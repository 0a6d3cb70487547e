/*
 * Checks which value a collection of overlapping intervals gives for a point, and what is left
 * once an interval is removed.
 */
#include <gtest/gtest.h>

#include "Zendrik.Scripts/Features/Inventory/Items/IntervalCollection.h"

namespace Zendrik::Game {
namespace {

TEST(IntervalCollection, GivesTheLastThatHoldsAPointOrTheNearestEnd) {
  IntervalCollection<char> values;
  EXPECT_THROW(values.TryGet(0), Framework::InvalidOperationError);
  values.Add({0, 10}, 'a');
  values.Add({5, 15}, 'b');
  values.Add({20, 30}, 'c');
  const auto at = [&](std::initializer_list<int> dots) {
    std::string found;
    for (const int dot : dots) found += values.TryGet(dot).value_or('-');
    return found;
  };
  // Ends are exclusive, so 15 and 30 give nothing, yet -5 and 31, outside the whole range, get 'a'
  // and 'c'.
  EXPECT_EQ(at({-5, 4, 7, 15, 30, 31}), "aab--c");

  EXPECT_TRUE(values.TryRemove({5, 15}));
  EXPECT_FALSE(values.TryRemove({5, 15}));
  EXPECT_EQ(at({7}), "a");
}

}  // namespace
}  // namespace Zendrik::Game
