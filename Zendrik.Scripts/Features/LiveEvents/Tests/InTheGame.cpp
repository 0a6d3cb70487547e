/*
 * Plays the game with a simulated player to check live events: gains of points, prizes,
 * tournaments, boosts and their icons. The fixture starts a game and waits for the tournament's
 * icon. The tests then change counters on client and server, move the clock, and look at the
 * screen by the names of its objects. The server follows the client with a delay, so Sync and
 * WaitForServer let it catch up. Many tests end with a roll by the bot, which also checks that
 * both sides still agree.
 */
#include "Engine/Animation/Animation.h"
#include "LocalGame/RandomMoves.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"
#include "Zendrik.Scripts/Features/Hud/CountersFeedbackContext.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventsPanel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/AcceleratedProgressBarView.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

using std::chrono::hours;
using std::chrono::milliseconds;
using std::chrono::minutes;
using testing::HasSubstr;

// The game starts with a round of the tournament, which lasts 290 minutes of 300.
class LiveEventsTest : public GameTest {
 protected:
  // The string picks what the game starts with; LiveEventsAndAlbumsTest passes another one to have
  // albums instead of heists.
  explicit LiveEventsTest(const char* startAt = "board+events+heists") { StartAt = startAt; }
  void SetUp() override {
    Start();
    Player.Wait("MiniEventIconItem_Tournament");
  }

  // Adds the amount to both copies of the counter, since this bypasses the actions by which the
  // client normally changes the server. The first Sync settles what is still on its way, and the
  // server's clock is set to the client's so that both gains happen at the same time. A negative
  // amount takes away.
  void Give(const char* counter, std::int64_t amount) {
    Sync();
    ServerUser().Time().CurrentTime.SetValue(User().Time().Now());
    ServerUser().GetCounter(counter).Add(amount);
    User().GetCounter(counter).Add(amount);
    Sync();
  }
  // The action gives the client something to send, even if the player has done nothing.
  void Sync() {
    ASSERT_TRUE(User().Metadata().Actions.Get("empty").Make(User()).IsRight());
    WaitForServer();
  }
  // The two frames let the client react to the new time. A test that must act before this reaction
  // calls Play.Pass itself.
  void Pass(milliseconds time) {
    Play.Pass(time);
    Player.Frames(2);
  }
  // Goes five seconds past the end, so that the event is over and not just about to end.
  void EndEvent(const char* id) { Pass(milliseconds(User().GetEvent(id).GetRemainingTime() + 5000)); }
  // With 0 rolls, the bot only deals with what is open until the board is at rest.
  void ComeToRest() { Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(0); }
  // With the referee's checks, of which one is that client and server agree.
  void RollOnce() { Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(1); }
  // Counts the claimed prizes, not their worth: each claim adds 1.
  std::int64_t Paid() { return ServerUser().GetCounter("min_tournament_tournament_0").Amount(); }
  // A boost may be announced just then.
  void Open(const std::string& icon, const std::string& screen) {
    Player.Run("pressing ResourceBoostPopup/BoostOk " + icon + "\nuntil " + screen + "\nframes 25");
  }
  void Accept() {
    // The window listens for this button only once it has begun to show the prize, so a click in
    // the first frames could be lost.
    Player.Wait("TournamentReward/Accept");
    Player.Frames(15);
    Player.Click("TournamentReward/Accept");
  }
  void ExpectNoReward() {
    // A queued window needs some frames to open, so its absence means something only after a
    // while.
    Player.Frames(60);
    EXPECT_FALSE(Player.Shown("TournamentReward"));
  }
};

TEST(AcceleratedProgressBar, PlaysFasterTheMoreStepsItHas) {
  AcceleratedProgressBarUIComponent bar;
  bar.StartAnimationDuration = 1;
  EXPECT_EQ(bar.SelectDuration(4), 1);
  // The ranges are out of order on purpose, since the result must not depend on it. A range holds
  // from its number of steps up to the next one: 5 steps fall under the range from 3 and take 0.3
  // seconds, 9 fall under the one from 6. A single step is below all ranges and takes the duration
  // of the lowest.
  bar.Ranges = {{2, 0.5f}, {6, 0.2f}, {3, 0.3f}};
  for (const auto& [steps, seconds] : {std::pair{1, 0.5f}, {2, 0.5f}, {3, 0.3f}, {5, 0.3f}, {9, 0.2f}}) {
    EXPECT_EQ(bar.SelectDuration(steps), seconds) << steps;
  }
}

TEST_F(LiveEventsTest, AGainAcrossTwoMilestonesHoldsTheBoardAndIsPaidOnOneScreen) {
  // The milestones cost 10, 20 and 30 points. So 45 points cross the first two and leave 45 - 10 -
  // 20 = 15 for the third, which the pop-up shows as 15 / 30.
  Give("pve_event_0_points", 45);
  Player.Wait("UIMiniEventLoot/Banner");
  EXPECT_EQ(Player.TextOf("UIMiniEventLoot/CounterText"), "+45");
  EXPECT_FALSE(Player.CanBePressed(*Player.Shown("DiceButton")));
  Player.Wait("EventRewardScreen/Collect");
  Player.Frames(45);
  // The space after the 5 keeps it from matching the 5 in 500.
  EXPECT_THAT(Player.TextOf("EventRewardScreen"), testing::AllOf(HasSubstr("500"), HasSubstr("5 ")));
  Player.Click("EventRewardScreen/Collect");
  Player.WaitUntilGone("EventRewardScreen");
  Player.Frames(10);
  EXPECT_FALSE(Get<PopupManager>().IsExecutingPopups());
  EXPECT_FALSE(Get<IUIFeedbackContext>().GlobalCurrencyFlag.Value());
  Open("PveEventIconItem/Click", "PveEventPopup");
  EXPECT_EQ(Player.TextOf("PveEventPopup/ProgressLabel"), "15 / 30");
  // Opening the pop-up marks the hunt as seen, and the server learns of it later.
  WaitForServer();
  EXPECT_TRUE(ServerUser().GetEvent("pve_event_0").Seen.Value());
}

TEST_F(LiveEventsTest, EachGainOfAHuntHasAScreen) {
  // Together with the first gain this makes 30 points, so each gain crosses one milestone, and two
  // screens wait. The 500 belongs to the second milestone and therefore comes first.
  Give("pve_event_0_points", 10);
  Give("pve_event_0_points", 20);
  // Of two that wait, the latest comes first.
  for (const char* prize : {"500", "5"}) {
    Player.Wait("EventRewardScreen/Collect");
    Player.Frames(45);
    EXPECT_EQ(Player.TextOf("EventRewardScreen/Items"), prize);
    Player.Click("EventRewardScreen/Collect");
    // Lets the collected screen go, so that the next Wait doesn't find the same button again.
    Player.Frames(30);
  }
}

TEST_F(LiveEventsTest, AFinishedHuntCountsOnAndTheNextOneBeginsAnew) {
  const auto textOfHunt = [&] {
    Open("PveEventIconItem/Click", "PveEventPopup");
    const std::string text = Player.TextOf("PveEventPopup");
    Player.Click("PveEventPopup/Close");
    Player.WaitUntilGone("PveEventPopup");
    return text;
  };
  for (int round = 0; round < 2; ++round) {
    SCOPED_TRACE(round);
    EXPECT_THAT(textOfHunt(), testing::AllOf(HasSubstr("0 / 10"), HasSubstr("+6")));
    // This is more than the whole hunt needs. The label then stays at the full last milestone
    // instead of counting beyond it.
    Give("pve_event_0_points", 640);
    ComeToRest();
    EXPECT_THAT(textOfHunt(), testing::AllOf(HasSubstr("340 / 340"), HasSubstr("+6")));
    EndEvent("pve_event_0");
    // There is a gap between two hunts. After it, the second pass must find the progress at 0 / 10
    // again.
    Pass(minutes(10));
    ComeToRest();
  }
}

TEST_F(LiveEventsTest, TheHudShowsAMilestonesPrizeOnlyWhenItIsCollected) {
  Give("tournament_0_points", 100);
  Give("pve_event_0_points", 10);
  // Collects the prizes of these first gains, so that each pass of the loop starts with nothing
  // waiting.
  ComeToRest();
  // This is the amount that the HUD shows. It may trail the user's counter, which Give raises at
  // once.
  const auto& shown = Get<CountersFeedbackContext>().Supply.Value();
  // The last gain crosses many milestones, whose prizes share a window.
  for (const auto& [counter, gain] :
       {std::pair("tournament_0_points", 150), {"pve_event_0_points", 20}, {"pve_event_0_points", 600}}) {
    SCOPED_TRACE(gain);
    const std::int64_t before = shown.Value();
    Give(counter, gain);
    const std::int64_t after = User().GetCounter("supply").Amount();
    // Without a prize in supply, the checks below would compare equal numbers and prove nothing.
    ASSERT_GT(after, before);
    EXPECT_EQ(shown.Value(), before);
    Player.Wait("EventRewardScreen/Collect");
    EXPECT_EQ(shown.Value(), before);
    ComeToRest();
    EXPECT_EQ(shown.Value(), after);
  }
}

TEST_F(LiveEventsTest, TheNextRollOfAutoTakesNothingOffTheGainThatIsShown) {
  const std::int64_t before = User().GetCounter("energy").Amount();
  Give("pve_event_0_points", 10);
  const std::int64_t gain = User().GetCounter("energy").Amount() - before;
  ASSERT_GT(gain, 0);
  // The next roll spends energy while the gain is still on the screen. The label must keep the
  // full gain, not the gain less the cost.
  Get<IDiceRollProvider>().EnableAuto();
  Player.WaitUntil([&] { return Get<IDiceRollProvider>().IsExecuting(); }, "the next roll");
  // The space after the number keeps a gain of 5 from matching +50.
  EXPECT_THAT(Player.TextOf("EnergyGain"), testing::StartsWith(fmt::format("+{} ", gain)));
}

TEST_F(LiveEventsTest, AWholeGapLeavesBothSidesResetAndAlikeWhetherIdleOrClosed) {
  for (const bool isClosed : {false, true}) {
    Give("pve_event_0_points", 12);
    Give("tournament_0_points", 10);
    ComeToRest();
    if (isClosed) Quit();
    // The idle client sees every hour go by, and the server none.
    for (int hour = 0; hour < 12; ++hour) isClosed ? Play.Pass(minutes(60)) : Pass(minutes(60));
    if (isClosed) Start();
    // Now the server has to catch up with twelve hours at once, which the idle client went through
    // one by one. Both ways must end in the same state, with the points reset and a new hunt
    // running.
    Sync();
    EXPECT_EQ(ServerUser().GetCounter("pve_event_0_points").Amount(), 0);
    EXPECT_EQ(ServerUser().GetCounter("tournament_0_points").Amount(), 0);
    EXPECT_TRUE(ServerUser().GetEvent("pve_event_0").IsActive());
    EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
  }
}

TEST_F(LiveEventsTest, TwoTournamentsInOneSessionAndOneWhileAwayAreEachPaidOnce) {
  for (const std::int64_t round : {1, 2}) {
    Give("tournament_0_points", 90);
    Open("MiniEventIconItem_Tournament/Click", "TournamentScreen");
    // Earlier milestones have used up 20 of the 90 points, which leaves 70 for the next.
    EXPECT_EQ(Player.TextOf("TournamentScreen/ProgressText"), "70 / 80");
    EndEvent("tournament_event_0");
    Player.WaitUntilGone("TournamentScreen");
    Player.Run("pressing BoostOk\nuntil TournamentReward");
    if (round == 2) {
      // What the back key leaves unclaimed is one tap on the icon away.
      Player.Back();
      ComeToRest();
      // Only the first round is paid so far: closing the window with the back key claims nothing.
      EXPECT_EQ(Paid(), 1);
      Pass(minutes(10));
      Open("MiniEventIconItem_Tournament/Click", "TournamentReward");
    }
    Accept();
    Player.WaitUntilGone("TournamentReward");
    WaitForServer();
    EXPECT_EQ(Paid(), round);
    // The claimed prize must not be offered a second time.
    ExpectNoReward();
    Pass(minutes(10));
    ComeToRest();
  }

  Give("tournament_0_points", 90);
  Quit();
  // Seven hours are 420 minutes, so the round, which lasts 290, ends while the game is closed.
  Play.Pass(minutes(7 * 60));
  // Killed before the button, and in the frame of the claim.
  for (const bool accepts : {false, true}) {
    Start();
    Player.Run("pressing BoostOk\nuntil TournamentReward/Accept");
    // Still 2 on both passes: the first one quits without a claim, and the second one claims only
    // after this check.
    EXPECT_EQ(Paid(), 2);
    if (accepts) Accept();
    Quit();
  }
  Start();
  WaitForServer();
  // The claim made just before the last quit must not be lost, nor be paid twice.
  EXPECT_EQ(Paid(), 3);
  ExpectNoReward();
  RollOnce();
}

TEST_F(LiveEventsTest, ATapOnATournamentInTheFrameInWhichItEndsOpensNothing) {
  Give("tournament_0_points", 90);
  ComeToRest();
  // The place is noted while the icon is surely there, as the tap below goes to a point on the
  // screen.
  const Engine::Vector2 icon = Player.PlaceToPress(Player.Wait("MiniEventIconItem_Tournament/Click")).value();
  // No frame runs here, so the tap meets an icon whose event is already over. Pass would give the
  // client time to react first.
  Play.Pass(milliseconds(User().GetEvent("tournament_event_0").GetRemainingTime()));
  Player.ClickAt(icon, 0);
  Player.Frames(2);
  EXPECT_FALSE(Player.Shown("TournamentScreen"));
}

// As another server may do it.
TEST_F(LiveEventsTest, PrizesOfSeveralTournamentsComeOneByOneAndNoneWithoutAPlace) {
  // `place` counts from 1, but is stored from 0: third place is stored as 2. A `place` of 0
  // becomes -1, which means that the standings aren't written yet, so the prize can't be claimed.
  const auto finish = [&](std::int64_t number, int place) {
    Play.Services.Room.ChangeAndStore([&] {
      auto& rounds = ServerUser().ReadOnly().Tournaments.Events;
      // Round 0 is finished twice, first without a place and then with the fifth, so its entry may
      // already exist.
      Shared::TournamentData* const known = rounds.TryGetValue(number);
      Shared::TournamentData& round = known ? *known : rounds.Add(number);
      round.Description.SetValue(&ServerUser().Metadata().Tournaments.Get("tournament_0"));
      round.IsFinished.SetValue(true);
      round.PlaceNumber.SetValue(place - 1);
    });
  };
  finish(0, 0);
  finish(1, 3);
  // Round 1 has a place, but waits behind round 0, which has none.
  ExpectNoReward();
  finish(0, 5);
  for (const char* place : {"5", "3"}) {
    Player.Run(fmt::format("pressing BoostOk\nuntil TournamentReward/PlaceNumber={}", place));
    Accept();
  }
  // Each claim moves on to the next round, and the controller then queues that round's window.
  // After the second claim nothing is left to queue.
  Player.WaitUntilGone("TournamentReward");
  WaitForServer();
  EXPECT_EQ(Paid(), 2);
  ExpectNoReward();
}

struct LiveEventsAndAlbumsTest : LiveEventsTest {
  LiveEventsAndAlbumsTest() : LiveEventsTest("board+events+albums") {}
};

TEST_F(LiveEventsAndAlbumsTest, TheWinnersPackIsOpenedBehindTheTournament) {
  // Enough points for first place, whose prize contains a pack. They also cross milestones, whose
  // screens are collected on the way to the tournament's window.
  Give("tournament_0_points", 2500);
  EndEvent("tournament_event_0");
  Player.Run("pressing EventRewardScreen/Collect PackScreen/Collect BoostOk\nuntil TournamentReward/Accept");
  EXPECT_EQ(Player.TextOf("TournamentReward/PlaceNumber"), "1");
  Accept();
  Player.WaitUntilGone("TournamentReward");
  // The claim queues the pack's screen, which opens only when the tournament's window is gone.
  Player.Wait("PackScreen");
  ComeToRest();
}

TEST_F(LiveEventsAndAlbumsTest, AtAForkAFinishedTournamentComesUpForATapAndThenNotByItself) {
  Quit();
  // While the game is closed, the server's user makes moves until path_direction is negative. The
  // player then stands at a fork, where the game waits for a choice of way.
  LocalGame::RandomMoves moves(1, LocalGame::RandomMoves::Bets::Lowest);
  Shared::IUser& user = ServerUser();
  while (user.GetCounter("path_direction").Amount() >= 0) moves.Choose(user)->Make(user);
  Start();
  Player.Wait("RightWay/Go");
  Give("tournament_0_points", 90);
  EndEvent("tournament_event_0");
  // The window was queued for a board at rest, and at a fork the board isn't.
  ExpectNoReward();
  Pass(minutes(10));
  // The tap queues a second window that may open at any time, so this one comes up even at the
  // fork.
  Open("MiniEventIconItem_Tournament/Click", "TournamentReward");
  Player.Back();
  Player.WaitUntilGone("TournamentReward");
  ExpectNoReward();
  Player.Click("RightWay/Go");
  ComeToRest();
  // The board has been at rest now, so the first window in the queue had its turn. It shows
  // nothing, because closing the second one removed the event's entry from _queuedTriggers.
  ExpectNoReward();
  EXPECT_EQ(Paid(), 0);
  Open("MiniEventIconItem_Tournament/Click", "TournamentReward");
  Accept();
  Player.WaitUntilGone("TournamentReward");
  WaitForServer();
  EXPECT_EQ(Paid(), 1);
}

TEST_F(LiveEventsTest, RollingGoesOnWhenAnEventEndsDuringItsLoot) {
  for (const auto& [event, counter] :
       {std::pair{"pve_event_0", "pve_event_0_points"}, {"tournament_event_0", "tournament_0_points"}}) {
    SCOPED_TRACE(event);
    Give(counter, 8);
    // Once a piece is on the screen, the loot is being shown, so the event below ends in the
    // middle of it.
    Player.Wait("UIMiniEventLoot/Piece");
    EndEvent(event);
    ASSERT_FALSE(User().GetEvent(event).IsActive());
    RollOnce();
    Pass(minutes(10));
    ComeToRest();
    // The next round's loot is not held up by the last one's.
    Give(counter, 3);
    Player.Wait("UIMiniEventLoot/Piece");
    RollOnce();
  }
}

TEST_F(LiveEventsTest, TheHuntsWindowClosesWhenItEndsAndOthersStayUntilTheyAreClosed) {
  // `Stays` tells whether the window outlives its event; the icon goes in any case. No points are
  // given here, so the tournament's icon leads to the tips and not to the leaderboard.
  const struct {
    const char *Event, *Icon, *Screen;
    bool Stays;
  } popups[] = {{"mini_event_collector", "mini_event_collector/Click", "CollectorPopup", true},
                {"pve_event_0", "PveEventIconItem/Click", "PveEventPopup", false},
                {"tournament_event_0", "MiniEventIconItem_Tournament/Click", "TournamentTips", true}};
  for (const auto& popup : popups) {
    Open(popup.Icon, popup.Screen);
    EndEvent(popup.Event);
    Player.Frames(30);
    EXPECT_EQ(Player.Shown(popup.Screen) != nullptr, popup.Stays) << popup.Screen;
    EXPECT_FALSE(Player.Shown(popup.Icon));
    // Where the window stays, the bot starts with it still open and must get past it to roll.
    RollOnce();
  }
}

TEST_F(LiveEventsTest, ABoostThatIsWonShowsFromTheFirstHowLongItRunsWithItsTurnWhichIsNotAnnouncedAnew) {
  Give("all_boosts_due", -1);
  for (const bool isKilled : {false, true, false}) {
    SCOPED_TRACE(isKilled);
    // Fetched on each pass, since the second one restarts the game. The boost has two times: its
    // own, which includes what was won, and that of its schedule.
    auto& boost = dynamic_cast<Shared::MiniEventData&>(User().GetEvent("mini_event_resource_boost"));
    const auto left = [&] { return milliseconds(boost.GetRemainingTime()); };
    // Brings the counter to 119 whatever it was: from 117 this gives 2, from 121 it takes 2 away.
    // The single roll given further down makes it 120.
    Give("rolls_made", 119 - User().GetCounter("rolls_made").Amount());
    // Another hunt.
    if (User().GetEvent("pve_event_0").IsActive()) EndEvent("pve_event_0");
    // Goes on until a hunt runs and the schedule has at least an hour left, so that the three
    // minutes below don't reach its next change.
    while (!User().GetEvent("pve_event_0").IsActive() || boost.Schedule.GetRemainingTime() < 3'600'000)
      Pass(minutes(5));
    ComeToRest();
    ASSERT_FALSE(boost.IsActive());

    // Reaches the third milestone, at 10 + 20 + 30 points, whose prize is the boost.
    Give("pve_event_0_points", 60);
    Player.Run("pressing EventRewardScreen/Collect\nuntil ResourceBoostPopup\nframes 30");
    Player.Click("ResourceBoostPopup/Close");
    Player.WaitUntilGone("ResourceBoostPopup");
    // This is a moment and not a duration, so it stays the same while time passes, unless the
    // boost is made longer or shorter.
    const auto end = [&] { return milliseconds(User().Time().Now()) + left(); };
    // What the boost has beyond its schedule is what was won: with 70 minutes left in all and 60
    // on the schedule, 10 minutes.
    const milliseconds won = left() - milliseconds(boost.Schedule.GetRemainingTime());
    EXPECT_TRUE(won >= minutes(10) && won < minutes(11)) << won.count();
    const milliseconds firstEnd = end();
    Pass(minutes(3));
    Give("rolls_made", 1);
    Player.Frames(30);
    EXPECT_EQ(end(), firstEnd);
    EXPECT_FALSE(Player.Shown("ResourceBoostPopup"));
    if (isKilled) {
      Quit();
      Start();
    }
    // After a kill, this also shows that the mark was stored and came back with the restart.
    EXPECT_TRUE(User().GetEvent("mini_event_resource_boost").Seen.Value());
    RollOnce();
  }
}

TEST_F(LiveEventsTest, WhatWasWonBeforeATurnIsLeftAfterItThoughThePlayerRestsElsewhere) {
  Give("base_open", 1);
  auto& boost = dynamic_cast<Shared::MiniEventData&>(User().GetEvent("mini_event_resource_boost"));
  while (boost.Schedule.IsDuration() || !User().GetEvent("pve_event_0").IsActive()) Pass(minutes(20));
  ComeToRest();
  // The loop has stopped between two turns of the boost, so the next change of its schedule is the
  // start of a turn.
  const std::int64_t begin = boost.Schedule.State().RangeState.NextTs;
  // Goes to five minutes before the turn. Of the ten minutes won there, about five are still
  // unused when the turn begins.
  Pass(milliseconds(begin - User().Time().Now()) - minutes(5));
  Give("pve_event_0_points", 60);
  ComeToRest();
  Player.Run("click ShelterButton\nwait LeaveBaseButton\nframes 60");
  while (User().Time().Now() < begin) Pass(minutes(1));
  while (boost.Schedule.IsDuration()) Pass(minutes(1));
  // The turn itself is over, so only the unused minutes can keep the boost running.
  EXPECT_TRUE(boost.IsActive());
  Player.Run("click LeaveBaseButton\nwait DiceButton");
  RollOnce();
}

TEST_F(LiveEventsTest, AHighRollersBetFallsWithTheirEvent) {
  Give("energy", 100);
  // The timer is in milliseconds, so the event runs for a minute. The restart below has to fit
  // into it for the bet to stay at 50.
  Give("mini_event_high_roller_timer", 60'000);
  ASSERT_TRUE(User().Metadata().Actions.Get("set_rate_50").Make(User()).IsRight());
  Quit();
  Start();
  EXPECT_EQ(User().GetCounter("rate").Amount(), 50) << "after coming back to the board";
  EndEvent("mini_event_high_roller");
  EXPECT_EQ(User().GetCounter("rate").Amount(), 5);
  RollOnce();
}

TEST_F(LiveEventsTest, TheHeistsIconOutlastsTheMegaHeistAndItsPopup) {
  Quit();
  Play.Pass(minutes(125));
  Start();
  ComeToRest();
  Open("HeistIcon/Click", "MegaHeistPopup");
  // Ends the mega heist while its window is open. The window must still close by its button, and
  // the icon then leads to the ordinary heist.
  EndEvent("mini_event_raiders_lead");
  Player.Click("MegaHeistPopup/BoostOk");
  Player.WaitUntilGone("MegaHeistPopup");
  RollOnce();
  Open("HeistIcon/Click", "HeistPopup");
  Player.Click("HeistPopup/BoostOk");

  // Between two targets.
  const std::string last = Player.TextOf("HeistIcon");
  // Takes the target away. The icon must keep its last text meanwhile, and a tap on it must open
  // nothing.
  User().ReadOnly().HeistUser.UserInfoData.Reset();
  Player.Run("click HeistIcon/Click\nframes 30");
  EXPECT_EQ(Player.TextOf("HeistIcon"), last);
  EXPECT_FALSE(Player.Shown("HeistPopup"));
}

TEST_F(LiveEventsTest, AMegaHeistThatBeganElsewhereIsThereWhenTheIconAppears) {
  Give("base_open", 1);
  Player.Run("click ShelterButton\nwait LeaveBaseButton\nframes 40");
  // Ten minutes, which begin while the player is in the shelter, away from the board.
  Give("mini_event_raiders_lead_timer", 600'000);
  Player.Run("click LeaveBaseButton\nwait HeistIcon");
  const auto& icon = *Player.Shown("HeistIcon")->FindInChildren<Engine::Animation>();
  // Looks at each frame, as a short hiding clip could be over before a single later check.
  for (int frame = 0; frame < 30; ++frame) {
    EXPECT_FALSE(icon.IsPlaying("HUD_MiniEventIcon_hide")) << frame;
    Player.Frames(1);
  }
  EXPECT_THAT(Player.TextOf("HeistIcon"), HasSubstr("9m ")) << "the countdown";
}

TEST_F(LiveEventsTest, AnEventThatComesRoundUnderAHiddenPanelHasOneIcon) {
  const auto orders = [&] {
    // Orders above 40 count as 40, so the test doesn't depend on the exact order of the last icon.
    std::vector<int> all;
    for (const IEventIconViewModel* icon : Get<EventsPanelViewModel>().Icons())
      all.push_back(std::min(icon->Order(), 40));
    return all;
  };
  Get<UIManager>().HideViews(Views::EventsPanel);
  // The steps add up to 295 minutes and then 420. So the panel is hidden both in the gap after the
  // tournament's 290 minutes and when the next round has begun at 300.
  for (const int time : {245, 50, 125}) Pass(minutes(time));
  Get<UIManager>().ShowHidden();
  ComeToRest();
  // An icon left over from an earlier round would show up here as a repeated number.
  EXPECT_THAT(orders(), testing::ElementsAre(10, 20, 30, 40));
  EXPECT_TRUE(Player.Shown("PveEventIconItem") && Player.Shown("MiniEventIconItem_Tournament"));
}

}  // namespace
}  // namespace Zendrik::Game
