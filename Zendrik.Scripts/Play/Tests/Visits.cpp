#include "Zendrik.Scripts/Play/Bot/Visits.h"

#include <gtest/gtest.h>

#include "Engine/Tests/TemporaryFolder.h"

namespace Zendrik::Game {
namespace {

TEST(Regular, HasSomethingToBuyForDaysAndWinsMostFightsWithIt) {
  constexpr int Players = 3, Days = 28;
  int purchases = 0, shortages = 0, thirdQuests = 0;
  for (std::uint64_t seed = 1; seed <= Players; ++seed) {
    const Engine::TemporaryFolder folder;
    Regular player(folder, {.Seed = seed});
    VisitReport::Fights zombies, bosses;
    for (int day = 0; day < Days; ++day) {
      const VisitReport visit = player.Visit();
      EXPECT_GT(visit.Bought + visit.Left, 0) << "day " << day << ", seed " << seed;
      purchases += visit.Bought > 0;
      shortages += visit.RollsAtBet < RegularOptions().Rolls;
      thirdQuests += visit.Quests >= 3;
      for (const auto& [sum, more] : {std::pair(&zombies, visit.Zombies), {&bosses, visit.Bosses}}) {
        sum->Fought += more.Fought;
        sum->Won += more.Won;
      }
      player.StayAway(std::chrono::hours(24));
    }
    EXPECT_GE(zombies.Won * 10, zombies.Fought * 6) << seed;
    EXPECT_GE(bosses.Won * 10, bosses.Fought * 6) << seed;
  }
  EXPECT_GE(purchases, Players * Days * 8 / 10);
  EXPECT_GT(shortages, Players * Days / 2);
  EXPECT_GE(thirdQuests, Players * Days / 3);
}

}  // namespace
}  // namespace Zendrik::Game
