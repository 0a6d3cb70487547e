/*
 * Plays the popup with the daily gifts as a player would, by clicking, waiting for views and
 * restarting the game, and checks the outcome in counters and on the screen. The fixture starts
 * the game from a named state and gives the tests their shared steps: offer, collect and read a
 * counter. Two tests also compare the client's user with the server's. The last one drives a
 * single day panel directly.
 */
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/DailyRewards/DailyRewardsPopUp.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {

namespace {

class DailyRewardTest : public GameTest {
 protected:
  explicit DailyRewardTest(std::string startAt = "board+daily") {
    StartAt = std::move(startAt);
    Start();
  }

  std::int64_t Counter(std::string_view id) { return User().GetCounter(id).Amount(); }
  void Offer() { Get<DailyRewardsViewModelController>().TryShowDailyRewardPopup(); }
  void CollectAll() {
    Player.Click("DailyRewardsPopup/Collect");
    Player.WaitUntilGone("DailyRewardsPopup/Collect");
    // It may well close the popup before the boxes have had their turn.
    Bot bot(*this, {.OnlyRolls = true});
    bot.PlayUntil([] { return true; });
    // Seven full days earn one box. With weekly_reward at 15 and one box claimed, 15 / 7 = 2
    // exceeds 1, so a box is due and its screen must come. With 8 and 1 nothing is due, and
    // waiting would be in vain.
    if (Counter("weekly_reward") / 7 > Counter("claimed_weekly_reward_count")) Player.Wait("RewardScreen");
    bot.PlayUntil([] { return true; });
  }
};

TEST_F(DailyRewardTest, AMonthPaysEachDayAndEachBoxOnceAndBeginsAnew) {
  // Days give 8500 and boxes 9800, so a month adds 18300. Supplies paid twice or left out would
  // change this sum.
  constexpr std::int64_t SuppliesOfDays = 1500 + 1900 + 2300 + 2800, SuppliesOfBoxes = 800 + 1500 + 2500 + 5000;
  const std::int64_t before = Counter("supply");
  for (int day = 1; day <= 28; ++day) {
    SCOPED_TRACE(day);
    if (day == 14) {
      // Killed between the day and its box, which comes with the next day.
      Player.Click("DailyRewardsPopup/Collect");
      Player.Wait("RewardScreen");
      Restart();
    } else {
      CollectAll();
    }
    ASSERT_EQ(Counter("weekly_reward"), day % 28);
    // Day 13 gives 13 / 7 = 1 and day 15 gives 2. Day 14 still has 1, because its box wasn't
    // claimed before the restart. Day 28 is back at 0.
    ASSERT_EQ(Counter("claimed_weekly_reward_count"), day == 14 ? 1 : day % 28 / 7);
    if (day == 1) Restart();
    // The day is already collected, so this offer must queue no popup, on day 1 not even after a
    // restart.
    Offer();
    EXPECT_FALSE(Get<PopupManager>().HasAwaitingPopups());

    WaitForServer();
    // Days on which the player stays away cost nothing.
    Play.Pass(std::chrono::days(day == 3 ? 5 : 1));
    Player.Frames(2);
    day == 21 ? Restart() : Offer();
  }
  Player.Wait("DailyRewardsPopup");
  Player.Frames(20);
  EXPECT_FALSE(Player.Shown("Week1/IsComplete")) << "the new month's boxes are closed";
  EXPECT_EQ(Counter("supply") - before, SuppliesOfDays + SuppliesOfBoxes);
  EXPECT_EQ(Counter("daily_reward") + Counter("daily_reward_week_index"), 0);
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(DailyRewardTest, AfterTheBackKeyItIsOfferedOnceMoreWithTheSameItems) {
  Player.Wait("Day7/Value=600");
  const std::string days = Player.TextOf("DayPanels");
  EXPECT_EQ(Player.Wait("Day7/RewardContent").Children().size(), 2u) << "no pack is promised while the albums are shut";
  Player.Back();
  Player.WaitUntilGone("DailyRewardsPopup");
  Player.Frames(2);
  Offer();
  // Two offers in a row must still lead to one popup, with none waiting behind it.
  Offer();
  Player.Wait("DailyRewardsPopup");
  Player.Frames(20);
  EXPECT_EQ(Player.TextOf("DayPanels"), days);
  EXPECT_FALSE(Get<PopupManager>().HasAwaitingPopups());
}

struct DailyRewardWithAlbumsTest : DailyRewardTest {
  DailyRewardWithAlbumsTest() : DailyRewardTest("board+daily+albums") {}
};

TEST_F(DailyRewardWithAlbumsTest, ABoxWaitsUntilThePackOfItsDayIsOpened) {
  WaitForServer();
  // The six days are set on the server, and the restart brings them to the client, as "6 / 14"
  // shows below. The next collect is day 7, which earns the first box.
  for (const char* counter : {"daily_reward", "weekly_reward"}) ServerUser().GetCounter(counter).SetAmount(6);
  Player.Frames(2);
  Restart();
  Player.Click("Week2");
  Player.Wait("Cards/CardsAmount=4");
  EXPECT_EQ(Player.TextOf("TooltipProgress"), "6 / 14");
  Player.Click("DailyRewardsPopup/Collect");
  Player.Wait("RewardScreen");
  EXPECT_FALSE(Player.Shown("EnergyGain")) << "the HUD tells of the day's energy before the reward screen does";
  Player.Click("RewardScreen/Collect");
  Player.Wait("PackScreen/Collect");
  // Gives the box time to come up too early, while the pack is still open. Without these frames,
  // the checks below could pass too soon.
  Player.Frames(90);
  ASSERT_FALSE(Player.Shown("RewardScreen"));
  EXPECT_FALSE(Player.Shown("Week1/IsComplete"));

  Player.Click("PackScreen/Collect");
  Player.Wait("Week1/IsComplete");
  Player.Wait("RewardScreen");
  EXPECT_FALSE(Player.Shown("EnergyGain")) << "the HUD tells of the box's energy before the reward screen does";
  Player.Click("RewardScreen/Collect");
  Player.Click("PackScreen/Collect");
  Player.WaitUntilGone("DailyRewardsPopup");
  WaitForServer();
  EXPECT_EQ(Counter("claimed_weekly_reward_count"), 1);
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(DailyRewardTest, ADayWhosePrizeHasNoLookShowsNoneAndIsTickedOff) {
  Player.ExpectsErrors = true;
  Engine::Object& shown = Player.Wait("Day2");
  // The view model below gets its own copy of the panel, so it doesn't share a view with the
  // popup.
  Engine::Object& copy = shown.Parent()->AddChild(shown.Clone());
  copy.SetName("Copy");
  DayPanelViewModel day(*copy.Find<UIBindingBrain>(), User());
  Forget(day.Setup(0, 0, Shared::FromJson<Shared::RewardPointer>(R"({"counter": ["rolls_made", 7]})")));
  Player.Frames(5);
  EXPECT_FALSE(Player.Shown("Copy/Value=7"));
  const Awaiter<> collected = day.PlayCollect();
  Player.WaitUntil([&] { return collected.IsCompleted(); }, "the tick");
  EXPECT_EQ(day.Model().State.Value(), DayPanelState::Taken);
}

}  // namespace

}  // namespace Zendrik::Game
