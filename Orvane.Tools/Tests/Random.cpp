#include "Orvane.Tools/Random/Random.h"

#include <gtest/gtest.h>

#include <limits>
#include <vector>

#include "Orvane.Tools/Random/SinRandom.h"

namespace Tools {
namespace {

TEST(PredictedSinRandom, GivesTheNumbersOfItsSeed) {
  const std::pair<std::int64_t, double> values[] = {{0, 0.0}, {1, 0.6424560546875}, {4, 0.191680908203125}};
  for (const auto& [shift, value] : values) EXPECT_EQ(SinRandom::GetRandomValue(shift), value);

  PredictedSinRandom random(1);
  EXPECT_EQ(random.NextDouble(), 0.6424560546875);
  random.NextInt(0, 10);
  random.NextFloat(0, 1);
  EXPECT_EQ(random.NextDouble(), 0.191680908203125);
  random.SetSeed(1);
  EXPECT_EQ(random.NextInt(0, 10), 6);
  random.SetSeed(1);
  EXPECT_EQ(random.NextFloat(0, 10), 6.424560546875f);
}

TEST(Random, PicksAndShufflesWithTheGivenNumbers) {
  struct {
    std::vector<int> Ends = {};
    int Next(int end) {
      Ends.push_back(end);
      return 0;
    }
  } first;
  std::vector<int> list = {1, 2, 3, 4};
  Shuffle(first, list);
  EXPECT_EQ(list, (std::vector{2, 3, 4, 1}));
  EXPECT_EQ(first.Ends, (std::vector{4, 3, 2}));
  EXPECT_EQ(GetRandom(first, list), 2);
  list.clear();
  EXPECT_THROW(GetRandom(first, list), Framework::IndexError);
}

TEST(Random, CoversItsRangeAndRepeatsForASeed) {
  Random random(5);
  Random same(5);
  int counts[10] = {};
  for (int i = 0; i < 10'000; ++i) {
    const int number = random.Next(10);
    EXPECT_EQ(same.Next(10), number);
    ++counts[number];
  }
  for (const int count : counts) EXPECT_NEAR(count, 1000, 150);
  EXPECT_EQ(random.Next(0), 0);
  EXPECT_GE(random.Next(std::numeric_limits<int>::max()), 0);
  EXPECT_NE(Random().Next(1 << 30), Random().Next(1 << 30));
}

}  // namespace
}  // namespace Tools
