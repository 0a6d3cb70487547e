// The configuration is all that keeps a client from building out of turn.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>

#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"

namespace Zendrik::LocalGame {
namespace {

// Makes the purchases of buildings and weapons through the loaded configuration, with no client in
// between to forbid any. The first test keeps collecting the steps whose check passes and makes
// one of them until none is left, so that order and total are both shown by playing to the end.
// The second pays for the building steps in their order and holds each price against the dearest
// one so far. Both set the supply by hand, so that a lack of it doesn't decide the outcome.
TEST(Bases, AllowOneGroupOfCardsAtATimeAndEachStepOnce) {
  const auto configuration = LoadConfiguration();
  Shared::UserClientData user(*configuration);
  SetUpNewPlayer(user, 1, 1'700'000'000'000);
  user.GetCounter("supply").SetAmount(10'000'000);
  const auto possibleSteps = [&] {
    std::vector<const Shared::ActionDescription*> steps;
    for (const Shared::ActionDescription& action : configuration->Actions) {
      const std::string& id = action.Id();
      const bool builds = id.starts_with("base_") || id.starts_with("weapon_");
      const bool isStep =
          (builds && id.find("_step_") != id.npos) || id.starts_with("go_to_base_") || id.starts_with("building_");
      if (isStep && action.Check(user).IsRight()) steps.push_back(&action);
    }
    return steps;
  };
  // The supply is ample by now, so an empty list means that something other than the price holds
  // the steps back.
  EXPECT_THAT(possibleSteps(), testing::IsEmpty());

  user.GetCounter("base_open").SetAmount(1);
  int made = 0;
  for (auto steps = possibleSteps(); !steps.empty(); steps = possibleSteps(), ++made) {
    // Several are possible only among the four furnishings of a stage.
    const std::string stage = steps.front()->Id().substr(0, 9);
    // The first nine characters are a prefix such as "base_1_1_". Card 0 isn't in the pattern, so
    // its steps must come up alone.
    for (const auto* step : steps) {
      if (steps.size() > 1) EXPECT_THAT(step->Id(), testing::MatchesRegex(stage + "[1-4]_step_."));
    }
    // Taking turns by `made` varies the order: with four steps possible, the fourth purchase (made
    // = 3) takes index 3.
    const Shared::ActionDescription& step = *steps[static_cast<std::size_t>(made) % steps.size()];
    ASSERT_TRUE(step.Make(user).IsRight());
    ASSERT_TRUE(step.Make(user).IsLeft()) << step.Id();
  }
  // 105 steps of buildings, 20 of weapons, and 2 more among the other ids that the filter lets in:
  // 127.
  EXPECT_EQ(made, 7 * 15 + 4 * 5 + 2);

  // The mine hears of them all when it opens, and each level brings more.
  auto& level = user.GetCounter("afk_rewards_level");
  EXPECT_EQ(level.Amount(), 1);
  user.GetCounter("map_open").SetAmount(1);
  ASSERT_TRUE(configuration->Actions.Get("start_afk_mining").Make(user).IsRight());
  EXPECT_EQ(level.Amount(), 7);
  user.ActivateAll();
  for (std::int64_t stage = 1, before = 0; stage <= 7; ++stage) {
    level.SetAmount(stage);
    const std::int64_t rate = user.GetStat("max_supply_sfk").GetAmount();
    // `before` starts at 0, so the first level too has to bring something.
    EXPECT_GT(rate, std::exchange(before, rate)) << stage;
  }
  user.DeactivateAll();
}

TEST(Bases, GrowDearerWithoutALeap) {
  const auto configuration = LoadConfiguration();
  Shared::UserClientData user(*configuration);
  auto& supply = user.GetCounter("supply");
  std::int64_t dearest = 50;
  for (const char* stage : {"1_1", "1_2", "1_3", "2_1", "2_2", "3_1", "3_2"}) {
    for (int card = 0; card < 5; ++card) {
      for (int grade = 0; grade < 3; ++grade) {
        const std::string id = fmt::format("base_{}_{}_step_{}", stage, card, grade);
        supply.SetAmount(1'000'000);
        configuration->Actions.Get(id).Price->Pay(user);
        const std::int64_t price = 1'000'000 - supply.Amount();
        // The bound follows the dearest price, not the last one, so a cheap card in between
        // doesn't tighten it. The first step may cost up to 150.
        EXPECT_LE(price, 3 * dearest) << id;
        dearest = std::max(dearest, price);
      }
    }
  }
  // Prices that hardly rise would pass the bound above, so the end of the curve is checked too.
  EXPECT_GT(dearest, 40'000);
}

}  // namespace
}  // namespace Zendrik::LocalGame
