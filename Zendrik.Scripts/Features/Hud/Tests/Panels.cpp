/*
 * Checks the numbers, bars and buttons around the board in a started game. The fixture starts the
 * game and waits for the panel; the tests then change the user's counters or hand award results to
 * the character, let frames pass, and read texts and fills from the screen. Many of them hold the
 * currency flag, which makes the shown values lag behind the user's. So a test often compares
 * three moments: before a clip has changed the number, after it, and after the flag is released.
 */
#include "Engine/Application/Screen.h"
#include "Engine/Interface/Image.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/PlayerHealthBar.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/DungeonScreen.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/CountersFeedbackContext.h"
#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;
using testing::StartsWith;

class HudTest : public GameTest {
 protected:
  void SetUp() override {
    Start();
    Player.Wait("Supply");
    Player.Frames(10);
  }

  Shared::ICounterData& Counter(std::string_view id) { return User().GetCounter(id); }
  UserCharacterMono& Character() { return *Get<PathSceneProvider>().Root()->Character; }
  // The counter changes now, and the character is told later.
  Shared::SharedAwardResult Award(std::string counter, int amount) {
    // Award changes the user's counter. The result carries the gain and the new value, which the
    // top panel reads when the caller passes it to ApplyReward.
    Shared::CounterReward reward;
    reward.Counter = std::move(counter);
    reward.Amount = amount;
    return reward.Award(User());
  }
  // Imitates a reward that is being shown: counters keep their old values on the screen until the
  // flag is gone. Hold(false) may also come without a hold, as in the second pass of the supply
  // test.
  void Hold(bool isHeld) {
    Shared::OrFlag& currencies = Get<IUIFeedbackContext>().GlobalCurrencyFlag;
    isHeld ? currencies.AddUniqueFlag(_hold) : currencies.RemoveFlag(_hold);
  }
  float Fill(std::string_view name) { return Player.Wait(name).Find<Engine::Image>()->FillAmount(); }

 private:
  // RemoveFlag gets the same object as AddUniqueFlag, so the flag is a field and not a local
  // variable of Hold.
  Shared::ConstFlag _hold{true};
};

TEST_F(HudTest, AHeldCounterRevealsItsValuesOneByOne) {
  const auto& shown = Get<CountersFeedbackContext>().Supply.Value();
  const auto reveal = [&] {
    // Each call lets out one kept value, the oldest first: 150, then 180. The 200 is still waiting
    // when the hold ends.
    Get<IUIFeedbackContext>().ShowIntermediateValue.Call();
    return shown.Value();
  };
  Counter("supply").SetAmount(100);
  Hold(true);
  for (const int amount : {150, 180, 200}) Counter("supply").SetAmount(amount);
  EXPECT_EQ(shown.Value(), 100);
  EXPECT_EQ(reveal(), 150);
  EXPECT_EQ(reveal(), 180);
  Hold(false);
  EXPECT_EQ(shown.Value(), 200);

  // What was kept from the last hold does not come out in the next.
  Counter("supply").SetAmount(50);
  // The 50 was set before this hold, so nothing is waiting now. If the 200 were left over, reveal
  // would return it.
  Hold(true);
  EXPECT_EQ(reveal(), 50);
}

TEST_F(HudTest, SupplyRisesWhenItHasFlownToThePanelAndFallsAtOnce) {
  // With the hold, the panel adds the gain when the reward arrives (AddSupply). Without it, the
  // counter's own change starts the clip (UpdateSupply). Both ways must show the same numbers.
  for (const bool isHeld : {true, false}) {
    SCOPED_TRACE(isHeld);
    Counter("supply").SetAmount(0);
    EXPECT_EQ(Player.TextOf("Supply"), "0");
    Hold(isHeld);
    const Shared::SharedAwardResult first = Award("supply", 1200);
    Character().ApplyReward(first, RewardSource::Path);
    Player.Frames(8);
    EXPECT_TRUE(Player.Shown("Crate1"));
    EXPECT_EQ(Player.TextOf("Supply"), "0");
    Character().ApplyReward(Award("supply", 30), RewardSource::Path);
    Player.Frames(30);
    EXPECT_EQ(Player.TextOf("Supply"), "1,230");
    // A loss has no clip, so 1,230 - 200 = 1,030 is expected without a frame in between.
    Character().ApplyReward(Award("supply", -200), RewardSource::Path);
    EXPECT_EQ(Player.TextOf("Supply"), "1,030");
    // The panel now takes its number from the counter again. It must stay at 1,030, and not count
    // the rewards twice.
    Hold(false);
    Player.Frames(30);
    EXPECT_EQ(Player.TextOf("Supply"), "1,030");
  }
}

TEST_F(HudTest, WhatIsOnItsWayWhenTheHudIsHiddenStillArrives) {
  Award("supply", 70);
  Award("mine", 2);
  Player.Frames(2);
  // The clip must not have changed the number yet, or hiding the panel would have nothing left to
  // finish. Unsubscribe then shows the waiting amounts.
  ASSERT_THAT(Player.TextOf("Mine"), StartsWith("0"));
  Get<UIManager>().HideViews(Views::All);
  Player.WaitUntilGone("DiceButton");
  Get<UIManager>().ShowHidden();
  EXPECT_EQ(Player.TextOf("Supply"), "70");
  EXPECT_THAT(Player.TextOf("Mine"), StartsWith("2"));
  EXPECT_FALSE(Player.Shown("Crate1"));
}

TEST_F(HudTest, AMineThatARaidUsesUpWhileItsPrizeIsShownIsGoneAfterwards) {
  Hold(true);
  Character().ApplyReward(Award("mine", 1), RewardSource::Path);
  Player.Frames(30);
  EXPECT_THAT(Player.TextOf("Mine"), StartsWith("1"));
  // During the hold the counter goes from 0 to 1 and back, so it ends where it began. When the
  // flag changes, the panel compares its 1 with the user's 0 and corrects itself.
  Counter("mine").SetAmount(0);
  Hold(false);
  EXPECT_THAT(Player.TextOf("Mine"), StartsWith("0"));
}

TEST_F(HudTest, PowerFollowsTheStat) {
  EXPECT_EQ(Player.TextOf("Power"), "100");
  // The test changes a counter and not the stat itself: one defeated boss raises the power from
  // 100 to 110.
  Counter("bosses_defeated").SetAmount(1);
  Player.Run("wait Power=110");
}

TEST_F(HudTest, APillOpensNothingThatIsLocked) {
  // The locked case has to come first, because the second pass leaves the screen open.
  for (const bool isOpen : {false, true}) {
    Counter("trophy_road_open").SetAmount(isOpen);
    Player.Click("PowerPill");
    Player.Frames(30);
    EXPECT_EQ(Player.Shown("TrophyRoadScreen") != nullptr, isOpen);
  }
}

TEST_F(HudTest, EnergyCountsDownToEachRecoveryUntilItIsFull) {
  EXPECT_FALSE(Player.Shown("Timer"));
  Counter("energy").Add(-2);
  EXPECT_THAT(Player.TextOf("Energy"), StartsWith("48"));
  EXPECT_THAT(Player.TextOf("Timer"), StartsWith("+1 0"));
  // 130 seconds are one recovery of two minutes and 10 seconds of the next. That leaves 1:50, and
  // the frames after it bring the timer to 01:49.
  Play.Pass(130s);
  Player.Frames(3);
  EXPECT_THAT(Player.TextOf("Energy"), StartsWith("49"));
  EXPECT_THAT(Player.TextOf("EnergyGain"), HasSubstr("+1"));
  EXPECT_EQ(Player.TextOf("Timer"), "+1 01:49");

  Hold(true);
  // The panel keeps 49 during the hold, then shows 49 + 5 = 54. That is above the full 50, so the
  // timer goes.
  Counter("energy").Add(5);
  Player.Frames(3);
  EXPECT_THAT(Player.TextOf("Energy"), StartsWith("49"));
  Hold(false);
  EXPECT_THAT(Player.TextOf("Energy"), StartsWith("54"));
  EXPECT_FALSE(Player.Shown("Timer"));
}

TEST_F(HudTest, TheBetGoesRoundAndAnnouncesTheHighest) {
  for (const std::string bet : {"×2", "×3", "×5", "×1"}) {
    Player.Click("BetButton");
    Player.Frames(5);
    EXPECT_EQ(Player.TextOf("Bet"), bet);
    EXPECT_EQ(Player.Shown("MaxBetMessage") != nullptr, bet == "×5") << bet;
    // Otherwise the message about ×5 could still be there when the next pass expects none.
    Player.WaitUntilGone("MaxBetMessage");
  }
  // Energy that runs low makes a lower bet the highest.
  Player.Run("click BetButton\nclick BetButton\nclick BetButton\nwait Bet=×5");
  // Three clicks have led from ×1 to ×5. With 3 energy left, DropRate lowers the bet to ×3, which
  // is announced as the new highest.
  Counter("energy").SetAmount(3);
  Get<RollBetService>().DropRate();
  Player.Run("wait MaxBetMessage\nwait Bet=×3");
}

TEST_F(HudTest, TheProgressFillsSmoothlyEmptiesAtOnceAndFillsAgain) {
  Shared::IntData& passed = User().CurrentPath().GraphData.TilesPassedProgressData;
  // Returns the filled part of the track, from 0 to 1, measured by the widths on the screen.
  const auto filled = [&] {
    const Engine::Rectangle& fill = *Player.Wait("PathProgress/Track").FindChild("Fill")->Rectangle();
    return fill.Area().Width() / fill.Parent()->Area().Width();
  };
  for (int stage = 0; stage < 2; ++stage) {
    EXPECT_EQ(Player.TextOf("Percent"), "0%");
    passed.SetValue(10'000);
    Player.Frames(15);
    EXPECT_THAT(filled(), testing::AllOf(testing::Gt(0), testing::Lt(1)));
    Player.Frames(150);
    EXPECT_EQ(Player.TextOf("Percent"), "100%");
    EXPECT_FLOAT_EQ(filled(), 1);
    // The next pass reads "0%" before any frame has passed, so the bar has to empty without an
    // animation.
    Get<DungeonScreenUIPresenter>().UpdatePathProgress(0);
  }
}

TEST_F(HudTest, TheBottomPanelSlidesBackToTheEdgeOfAResizedWindow) {
  const auto bottom = [&] { return Player.Wait("EnergyPanel").Rectangle()->ScreenArea().Min.Y; };
  Player.Frames(15);
  Engine::Screen::Size = {1080, 2400};
  Player.Frames(2);
  // Measured after the resize, so that the panel is compared with its place in the new window.
  const float before = bottom();
  Get<BottomPanelUIPresenter>().HideView(false);
  Get<BottomPanelUIPresenter>().ShowView();
  Player.Frames(15);
  EXPECT_NEAR(bottom(), before, 1);
  // The size is static and would carry over to later tests. A failed EXPECT_NEAR doesn't end the
  // test, so this line is still reached.
  Engine::Screen::Size = Engine::Screen::DefaultSize;
}

TEST_F(HudTest, TheBackKeyLeavesIt) {
  Get<PlayerHealthBarViewModel>().Show();
  Player.Wait("HpFill");
  for (int press = 0; press < 6; ++press) Player.Back();
  for (const char* part : {"DiceButton", "BetButton", "Supply", "PathProgress", "MapButton", "HpFill"}) {
    EXPECT_TRUE(Player.Shown(part)) << part;
  }
}

TEST_F(HudTest, TheHealthBarStaysOnTheBoard) {
  // Repeated, because something left over from one visit to the inventory may show up in the next.
  for (int time = 0; time < 3; ++time) {
    Get<PlayerHealthBarViewModel>().Show();
    Player.Wait("HpFill");
    Get<ZendrikStateMachine>().SwitchToInventory();
    Player.Wait("InventoryScreen");
    EXPECT_FALSE(Player.Shown("HpFill"));
    Player.Run("click InventoryScreen/CloseButton\nwait DiceButton\nframes 15");
  }
}

TEST_F(HudTest, TheHealthBarDropsWithAHitThenFillsUpAndCloses) {
  auto& bar = Get<PlayerHealthBarViewModel>();
  const std::int64_t health = User().GetStat("health").GetAmount();
  for (const bool isLocked : {false, true}) {
    bar.IsHideLockedByTutorial.SetValue(isLocked);
    bar.Show();
    EXPECT_EQ(Fill("HpFill"), 1);
    // The hit takes three fifths of the health and leaves two fifths: of 100, it takes 60 and
    // leaves 40, so HpFill drops to 0.4 at once. DmgFill follows more slowly, and is still between
    // the two after three frames.
    Character().GetHit({}, health * 3 / 5, health * 2 / 5);
    EXPECT_FLOAT_EQ(Fill("HpFill"), 0.4f);
    Player.Frames(3);
    EXPECT_THAT(Fill("DmgFill"), testing::AllOf(testing::Gt(0.4f), testing::Lt(1)));
    bar.PlayHealthRestore();
    Player.WaitUntil([&] { return Fill("HpFill") == 1; }, "the refill");
    Player.Frames(30);
    // After the refill the bar closes by itself, unless the tutorial locks it.
    EXPECT_EQ(bar.IsShowed(), isLocked);
  }
  // The next fight calls the closing off.
  bar.IsHideLockedByTutorial.SetValue(false);
  const Awaiter<> restore = bar.ShowRestoreAfterPvp(health / 2);
  EXPECT_FLOAT_EQ(Fill("HpFill"), 0.5f);
  // Comes while the refill from one half is still running. The refill must still complete, but the
  // bar has to stay open afterwards.
  bar.Show();
  Player.Frames(90);
  EXPECT_TRUE(restore.IsCompleted());
  EXPECT_TRUE(bar.IsShowed());
}

}  // namespace
}  // namespace Zendrik::Game
