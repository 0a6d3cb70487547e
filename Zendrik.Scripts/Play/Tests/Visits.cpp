#include "Zendrik.Scripts/Play/Bot/Visits.h"

#include <gmock/gmock.h>

#include "Engine/Tests/TemporaryFolder.h"

namespace Zendrik::Game {
namespace {

// The same players play another game whenever any rule changes, so the limits leave room for luck.
TEST(SimulatedPlayer, HasSomethingToBuyForDaysAndWinsMostFightsWithIt) {
  constexpr int Players = 3, Days = 28, DaysToBuyOnEach = 18, DaysBeforeAllIsBought = 21;
  int purchases = 0, earlyPurchases = 0, shortages = 0, thirdQuests = 0;
  for (std::uint64_t seed = 1; seed <= Players; ++seed) {
    const Engine::TemporaryFolder folder;
    SimulatedPlayer player(folder, {.Seed = seed});
    VisitReport::Fights zombies, bosses;
    for (int day = 0; day < Days; ++day) {
      const VisitReport visit = player.Visit();
      if (day < DaysBeforeAllIsBought) EXPECT_GT(visit.UpgradesLeft, 0) << "day " << day << ", seed " << seed;
      purchases += visit.UpgradesBought > 0;
      earlyPurchases += visit.UpgradesBought > 0 && day < DaysToBuyOnEach;
      shortages += visit.RollsAtBet < SimulatedPlayerOptions().Rolls;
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
  EXPECT_GE(earlyPurchases, Players * DaysToBuyOnEach * 95 / 100);
  EXPECT_GE(purchases, Players * Days * 3 / 4);
  // Energy ends on about half of the days: it is worth having, and doesn't stop the player each time.
  EXPECT_THAT(shortages, testing::AllOf(testing::Ge(Players * Days / 3), testing::Le(Players * Days * 2 / 3)));
  EXPECT_GE(thirdQuests, Players * Days / 3);
}

}  // namespace
}  // namespace Zendrik::Game
