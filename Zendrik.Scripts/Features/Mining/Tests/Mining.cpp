// The mine, in the whole game.

#include <fmt/format.h>

#include "Engine/Interface/Text.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Stashes/StashData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Play/Bot/Referee.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;

// Plays the mine through its interface and compares the supplies with what the elapsed time should
// bring. StayAway or Play.Pass lets time go by, OpenMine opens the popup, and Take collects, also
// checking that game and server agree.
class MiningTest : public GameTest {
 protected:
  MiningTest() { StartAt = "board+map"; }

  std::int64_t Counter(const char* id) { return User().GetCounter(id).Amount(); }
  // The server has to catch up before the game quits, so that the next start continues from the
  // same state.
  void StayAway(std::chrono::milliseconds time) {
    WaitForServer();
    Quit();
    Play.Pass(time);
    Start();
  }
  void OpenMine() {
    if (!Player.Shown("MiningScreen")) Player.Click("FlaggedGlobalMapButton");
    Player.Run("click OpenPopUpReward\n wait MiningPopup\n frames 10");
  }
  // The mine counts in units, and the stat says how many supplies one brings: with a stat of 2,
  // 480 units are worth 960.
  std::int64_t Worth(std::int64_t units) { return units * User().GetStat("max_supply_sfk").GetAmount(); }
  // Gives the supply that it has brought.
  std::int64_t Take(const char* button) {
    // Read before the click, because the action is carried out before the reward screen appears.
    const std::int64_t before = Counter("supply");
    Player.Click(button);
    Player.Run("wait Collect\n frames 10");
    EXPECT_FALSE(Get<CameraObject>().EnablePhysicRaycaster());
    Player.Run("click Collect\n gone MiningRewardScreen");
    WaitForServer();
    EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
    return Counter("supply") - before;
  }
};

TEST_F(MiningTest, StartsEmptyAndGivesWhatItsTimeIsWorthUntilItIsFull) {
  Start();
  const std::int64_t started = User().GetCounter<Shared::RecoveryCounterData>("current_mining_amount").Ts().Value();
  EXPECT_LE(Counter("current_mining_amount"), 1);

  StayAway(2h);
  // The badge only comes on when the first reminder has ended.
  Player.Wait("AutofarmNotificationWidget/NotifyState");
  // Long frames get through the pause between reminders quickly. The old frame time must be back
  // before waiting for the bubble, which can only be seen for a few seconds.
  const auto frameTime = std::exchange(Player.FrameTime, 1s);
  Player.Frames(500);
  Player.FrameTime = frameTime;
  Player.Wait("MiningBubble");
  EXPECT_TRUE(Player.Shown("AutofarmNotificationWidget/NotifyState")) << "the badge stays at later reminders";
  OpenMine();
  // Worked out from the clock instead of the counter. At 30 seconds a unit, two hours make 240.
  const std::int64_t units = (User().Time().Now() - started) / Counter("auto_mining_timer");
  EXPECT_GE(units, 240);
  const auto carried = [&] { return User().GetStash("supply_stash").GetCounter("supply").Amount(); };
  Player.WaitUntil([&] { return carried() >= Worth(units); }, "all of it");
  // Another unit may be finished between the calculation and the claim.
  EXPECT_NEAR(Take("MiningPopup/Claim"), Worth(units), Worth(1));

  StayAway(240h);
  Player.WaitUntil([&] { return carried() == Worth(480); }, "the last portion");
  for (const char* id : {"afk_stash_reward", "afk_characters_supply_send"}) {
    EXPECT_TRUE(User().Metadata().Actions.Get(id).Check(User()).IsLeft()) << id;
  }
  // The reminder leads straight to the window.
  Player.Run("click MiningBubble\n wait MiningPopup\n frames 20");
  // 480 units of 30 seconds are four hours, and the clock stops there although ten days have
  // passed.
  EXPECT_EQ(Player.TextOf("MiningPopup/ElapsedTime"), "04:00:00");
  EXPECT_EQ(Take("MiningPopup/Claim"), Worth(480));
  EXPECT_THAT(Player.TextOf("MiningScreen/ElapsedTime"), testing::StartsWith("00:00:0"));
}

TEST_F(MiningTest, ShowsWhatComesWhileItIsOpen) {
  Start();
  OpenMine();
  Play.Pass(3h);
  Player.WaitUntil([&] { return !Player.Shown("MiningPopup/Nothing"); }, "the supplies");
  // Three hours make 360 units. The claim also takes what nobody has brought yet, so the last
  // portion needn't be awaited.
  EXPECT_GE(Take("MiningPopup/Claim"), Worth(360));
}

TEST_F(MiningTest, WhoHasBroughtSomethingIsListed) {
  StartAt = "board+map+base";
  Start();
  for (const char* way : {"MiningBubble", "FlaggedGlobalMapButton\n wait MiningScreen\n click OpenPopUpReward"}) {
    SCOPED_TRACE(way);
    // Longer than the four hours that fill the mine, so the bubble stays and can be clicked at any
    // time.
    StayAway(6h);
    Shared::ICounterData& carried = User().GetStash("supply_stash").GetCounter("supply");
    Player.WaitUntil([&] { return carried.Amount() > 400; }, "the portions");
    Player.Run(fmt::format("click {}\n wait MiningPopup", way));
    const auto countSenders = [&] {
      int senders = 0;
      Player.ForEachShown(Player.Wait("MiningPopup"),
                          [&](Engine::Object& row) { senders += row.Name() == "NPCNameText"; });
      return senders;
    };
    Player.WaitUntil([&] { return countSenders() >= 6; }, "the senders");
  }
}

TEST_F(MiningTest, BothSidesCountTheSameThoughTheDeviceCorrectsItsClock) {
  Start();
  const std::int64_t units = Counter("current_mining_amount");
  // Right after a new unit, setting the clock back two seconds can lead to a moment before that
  // unit was finished.
  Player.WaitUntil([&] { return Counter("current_mining_amount") > units; }, "the next unit");
  WaitForServer();
  Play.SetDate(-2s);
  Player.Frames(2);
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(MiningTest, OneSkipADayIsFreeAndABoughtOneIsNeverLost) {
  Start();
  OpenMine();
  // Twelve hours at 30 seconds a unit, so a skip isn't limited to the 480 units that the mine
  // holds.
  EXPECT_EQ(Take("SkipTime"), Worth(1440));

  OpenMine();
  Player.Run("wait SkipTimer\n click SkipTime\n click SuccessBuy");
  EXPECT_EQ(Take("LocalShopDialog/Pay"), Worth(1440));

  // The offer is closed before the payment is through.
  OpenMine();
  Player.Run("click SkipTime\n click SuccessBuy\n click PayLater\n click LocalShopDialog/Ok\n frames 10");
  // With the offer closed, the payment only raises the counter, and the skip waits until SkipTime
  // is clicked again.
  if (Player.Shown("MiningSkipOffer")) Player.Click("MiningSkipOffer/Close");
  Player.WaitUntil([&] { return Counter("bought_pay_skip_amount") == 1; }, "the purchase");
  OpenMine();
  EXPECT_EQ(Take("SkipTime"), Worth(1440));
  EXPECT_EQ(Counter("bought_pay_skip_amount"), 0);

  EXPECT_EQ(Counter("free_skip_afk_amount"), 0);
  Application->SetFocus(false);  // the player uses another window, but may still see the mine
  Play.Pass(24h);
  Player.WaitUntil([&] { return Counter("free_skip_afk_amount") == 1; }, "the free skip");
}

// Starts a purchase just before midnight. SkipAFKTimeController holds back the new day while a
// payment is running, so the skip must be counted first.
class MidnightPurchase : public MiningTest {
 protected:
  void ChooseSkip() {
    Start();
    Player.WaitUntil([&] { return Get<PaymentFacade>().WaitInitialized().IsCompleted(); }, "the prices");
    // The remainder is the time since midnight: at 18:30, 5 h 30 min are left, and the next line
    // passes all but 45 seconds.
    const auto untilMidnight = 24h - std::chrono::milliseconds(User().Time().Now()) % 24h;
    Play.Pass(untilMidnight - 45s);
    Forget(Get<PaymentFacade>().Buy(User().Metadata().Offers.Get("afk_skip_offer_0")));
    Player.Wait("LocalShopDialog");
  }
  void ExpectSkipOfTheDayBefore() {
    Player.WaitUntil([&] { return Counter("bought_pay_skip_amount") == 1; }, "the skip");
    // The daily reset can only follow once the payment has ended, so it gets a few frames to bring
    // the count back to 0.
    Player.Frames(3);
    EXPECT_EQ(Counter("afk_skips_bought"), 0) << "the new day's first skip has become dearer";
    WaitForServer();
    EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
  }
};

TEST_F(MidnightPurchase, PaidAfterMidnightBelongsToTheDayBefore) {
  ChooseSkip();
  Player.FramesFor(90);
  Player.Click("LocalShopDialog/Pay");
  ExpectSkipOfTheDayBefore();
}

TEST_F(MidnightPurchase, ThatThePlayerGetsOnReturningBelongsToTheDayBefore) {
  ChooseSkip();
  Player.Run("click PayLater\n click LocalShopDialog/Ok");  // it is paid half a minute later
  Application->SetFocus(false);
  Player.FramesFor(90);
  Application->SetFocus(true);
  Player.Wait("LoadingScreen");
  // Returning leads through the loading screen, so the counters are read only when the game is
  // playing again.
  WaitUntilPlaying();
  ExpectSkipOfTheDayBefore();
}

}  // namespace
}  // namespace Zendrik::Game
