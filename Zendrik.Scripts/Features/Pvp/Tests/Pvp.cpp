/*
 * Plays encounters between two players from the roll of the dice on the board, through the arena,
 * to the payment. A test first sets StartAt or changed content, calls Start, enters through
 * RollToPvp or Meet, decides, and often ends in ExpectPaidOnceAndAtRest. Client and server each
 * hold a copy of the user, User() and ServerUser(), so a state set by hand goes to both sides, or
 * to one of them when the test is about the other catching up. The parameterized suites run one
 * course of events with several decisions, moments or failures. The last two tests check the
 * prizes and the reel without an encounter.
 */
#include <set>

#include "Engine/Application/Device.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Frames/Time.h"
#include "Engine/Interface/Text.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalServer/Attacks/Attacks.h"
#include "LocalServer/Pvp/Encounter.h"
#include "LocalServer/Tests/PvpPlayer.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Zendrik.Scripts/Features/Hud/ClosesForPvp.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/AirdropRoller.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpState.h"
#include "Zendrik.Scripts/Features/Pvp/PvpConnectionController.h"
#include "Zendrik.Scripts/Features/Pvp/PvpExtensions.h"
#include "Zendrik.Scripts/Features/Pvp/Screen/PvpScreen.h"
#include "Zendrik.Scripts/Features/Social/SocialBindings.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/UIViewModelService.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/Installation.h"
#include "Zendrik.Scripts/Play/Tests/SharedServer.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {
namespace {

using LocalServer::PvpPlayer;
using PvpExtensions::ServerState;
using testing::HasSubstr;

// The constructor sets StartAt before the test body runs, so a test can still choose another
// installation as long as it does so before Start().
struct Pvp : Installation {
  Pvp() { StartAt = "board+pvp"; }

  // The encounter is scheduled on both copies of the user before the click, so that client and
  // server agree on what this roll leads to. PvpAwaiting is negative while no encounter is
  // pending, so a value from 0 up shows that the roll has led to one. The arena may not be on the
  // screen yet when this returns.
  void RollToPvp() {
    for (Shared::IUser* user : {&User(), &ServerUser()}) user->PvpData().IsPvpScheduled.SetValue(true);
    Player.Click("DiceButton");
    Player.WaitUntil([&] { return User().PvpData().PvpAwaiting.Value() >= 0; }, "the roll");
  }
  // Until the other is in the arena too.
  void Meet(PvpPlayer& other) {
    // The other player rolls first and so is already waiting when this player arrives. Ready() is
    // sent only once the other has been shown the pairing.
    ASSERT_TRUE(other.RollToPvp());
    RollToPvp();
    Player.WaitUntil([&] { return other.ShownStage() == PvpPlayer::Stage::WaitForPlayerReady; }, "the pairing");
    ASSERT_TRUE(other.Ready());
  }
  // With the referee's checks of the HUD and of both states.
  void ExpectPaidOnceAndAtRest() {
    // Some tests call this right after a decision or a restart, with the reward still to be
    // collected, so the bot has to bring the game back to the board before the counts below can
    // hold.
    Bot(*this, {.OnlyRolls = true}).PlayUntil([] { return true; });
    // The counts are totals since the installation began, not differences. One payment, one result
    // and one mail therefore fit only a test that has finished exactly one duel; tests with
    // several compare the counter themselves.
    EXPECT_EQ(User().GetCounter("pvp_applied_count").Amount(), 1);
    EXPECT_EQ(User().ReadOnly().PvpCombatResults.ServerIndex.Value(), 1);
    EXPECT_EQ(User().ReadOnly().Mailbox.GetMails().size(), 1);
    EXPECT_FALSE(Player.Shown("PvpScene"));
  }
  // Airdrop prizes differ in what they give, so tests compare the sum of both counters and needn't
  // know which of them a prize raises.
  std::int64_t Wealth() const { return User().GetCounter("supply").Amount() + User().GetCounter("energy").Amount(); }
};

// An empty Own means that the player presses nothing and lets the time run out. SharesInHalves is
// 2 for the whole prize, 1 for half of it and 0 for none; with a prize of 30 that is 30, 15, or
// the fixed 20 that a loser gets instead.
struct Meeting {
  const char *Own, *Others, *Title;
  int SharesInHalves;  // of what the reel has shown
  const char* Jingle;
};

// Each case runs on its own fixture, so the counts in ExpectPaidOnceAndAtRest start from zero for
// each Meeting.
struct PvpMeetings : Pvp, testing::WithParamInterface<Meeting> {};

TEST_P(PvpMeetings, EndAsTheTwoHaveDecided) {
  const auto [button, others, title, halves, jingle] = GetParam();
  Start();
  std::set<std::string> heard;
  // A sound may start and end between two steps of the test, so the names are gathered at the end
  // of each frame instead of being looked up when they are needed.
  const Framework::Listener ears(Application->Frames().At(Engine::FramePoint::Cleanup), [&] {
    for (const Engine::AudioSource* source : Engine::AudioSource::Active()) heard.insert(source->Name());
  });
  PvpPlayer ann(Play.Services, "ann");
  Meet(ann);
  Player.Wait("PvpScreen/Decision");
  // The prize is read from the reel while the screen for the decision is still up, and the wealth
  // is noted before anybody decides, so that the difference further down holds nothing but this
  // duel's payment and at most one energy.
  const int prize = std::stoi(Player.TextOf("AirdropRootRewards"));
  const std::int64_t before = Wealth();
  ASSERT_TRUE(ann.Decide(others));
  // The other player's choice reaches this screen only as a sign of being ready. Waiting for it
  // makes sure that the server has the other's decision before this player's own.
  Player.Wait("EnemyProfile/Ready");
  if (*button) Player.Click(button);
  Player.Wait("PvpRewardScreen/Collect");
  EXPECT_THAT(Player.TextOf("PvpRewardScreen"), testing::AllOf(HasSubstr(title), HasSubstr("Rookie 2")));
  Player.WaitUntil([&] { return heard.contains(jingle); }, jingle);
  // The expected jingle must have been heard and the two others must not, so a screen that plays
  // the sound of defeat and then the fanfare fails too.
  for (const char* each : {"sound_fanfare", "sound_defeat", "sound_reward"})
    EXPECT_EQ(heard.contains(each), each == std::string_view(jingle)) << each;
  // A minute may bring one energy.
  EXPECT_NEAR(Wealth() - before, halves > 0 ? prize * halves / 2 : 20, 1);
  ExpectPaidOnceAndAtRest();
}

// The names are picked by index, so they must stay in the order of the values. In the last case
// nobody presses a button for this player, and the result is shared because greeting is what gets
// chosen at the end of the time.
INSTANTIATE_TEST_SUITE_P(Pvp, PvpMeetings,
                         testing::Values(Meeting{"HostileButton", "greet", "Victory", 2, "sound_fanfare"},
                                         Meeting{"FriendlyButton", "attack", "Defeat", 0, "sound_defeat"},
                                         Meeting{"HostileButton", "attack", "Both are down", 0, "sound_defeat"},
                                         Meeting{"", "greet", "You share it", 1, "sound_reward"}),
                         ([](const auto& test) { return std::array{"Won", "Lost", "Drawn", "Shared"}[test.index]; }));

TEST_F(Pvp, WordsAndEmotesCrossAndNeitherAPushNorACutLineTurnsTheTimeBack) {
  Start();
  PvpPlayer ann(Play.Services, "ann");
  std::vector<std::string> heard;
  // Both listeners write into one list, so the check below covers the order in which lines and
  // emotes arrive as well as their content.
  const Framework::Listener lines(ann.Events.ReceiveEnemyPvpChatMessage.Handler,
                                  [&](const std::string& line) { heard.push_back(line); });
  const Framework::Listener emotes(ann.Events.PvpEmote.Handler,
                                   [&](int emote) { heard.push_back(std::to_string(emote)); });
  Meet(ann);
  Player.Run(
      "click AngryEmote\nclick ChickenEmote\nclick ChatButton\ntype well  met\nenter\nwait PlayerBubble/Body=well met");
  // AngryEmote is number 5, one after Greetings = 4. ChickenEmote would be 6, but it is clicked
  // while the first gesture still plays, when the panel is locked, so it is never sent. The two
  // spaces typed in the message arrive as one.
  EXPECT_THAT(heard, testing::ElementsAre("5", "well met"));
  // The tag must appear as plain text and not make the line bold, and the rune is replaced by an
  // asterisk.
  ann.Send(Shared::SendPvpChatMessageRequest("<b>hiᚠ"));
  Player.Wait("EnemyBubble/Body=<b>hi*");
  // A word that is too long for a line is broken, not shrunk until nobody can read it.
  ann.Send(Shared::SendPvpChatMessageRequest("Donaudampfschifffahrtsgesellschaft"));
  // Equal sizes show that the text wasn't shrunk to fit, and the second check that it still stays
  // within its bubble.
  auto& longWord = *Player.Wait("EnemyBubble/Body=Donaudampfschifffahrtsgesellschaft").Find<Engine::Text>();
  EXPECT_EQ(longWord.ShownSize(), longWord.Size());
  EXPECT_FALSE(longWord.Overflows());

  // The bar has to fall visibly first. If it were still full, a timer wrongly started anew after
  // the reconnection would look the same as one that went on.
  Player.Frames(60);
  const PvpScreenModel& screen = Get<PvpScreenModel>();
  const float progress = screen.TimerLeftProgress.Value();
  ASSERT_LT(progress, 0.9f);
  // The client connects again by itself. It then receives the state of the encounter once more,
  // and must go on from its own end of the time rather than take the repeated time left as a new
  // start.
  Play.Services.Game.Cut();
  ASSERT_FALSE(Play.Services.Room.PlayerOf("player1").IsOnline());
  Player.WaitUntil([&] { return Play.Services.Room.PlayerOf("player1").IsOnline(); }, "the line");
  Player.Frames(10);
  EXPECT_LT(screen.TimerLeftProgress.Value(), progress);

  // Her emote still plays when the two shake hands.
  Player.Click("FriendlyButton");
  ann.Decide("greet");
  ann.Send(Shared::PvpEmoteRequest(6));
  Player.Wait("PvpRewardScreen/Collect");
  ExpectPaidOnceAndAtRest();
}

// The counterpart of the test above for the short stage that begins once both have decided.
TEST_F(Pvp, ACutLineDoesNotTurnTheLastSecondsBack) {
  Start();
  PvpPlayer ann(Play.Services, "ann");
  Meet(ann);
  Player.Click("FriendlyButton");
  ann.Decide("greet");
  const auto hasBoth = [&] { return ServerState(User()).State() == PvpPlayer::Stage::MakingDecisionSpeedUp; };
  Player.WaitUntil(hasBoth, "both decisions");
  // A few frames let the last seconds run down a little, so that a repeated start value would be
  // higher than the one noted here.
  Player.Frames(15);
  const std::int64_t before = Get<PvpScreenModel>().TimeLeft.Value();
  Play.Services.Game.Cut();
  Player.WaitUntil([&] { return Play.Services.Room.PlayerOf("player1").IsOnline(); }, "the line");
  Player.Frames(1);
  // If the server had already moved on to the next stage, the smaller time below would prove
  // nothing about the reconnection.
  ASSERT_TRUE(hasBoth());
  EXPECT_LT(Get<PvpScreenModel>().TimeLeft.Value(), before);
}

// A server that has lost an encounter may begin the next one with the same words.
TEST_F(Pvp, OnlyTheNextEncounterBringsNewTimeToDecide) {
  Start();
  auto& connection = Get<PvpConnectionController>();
  auto& screen = Get<PvpScreenModel>();
  // Imitates a push from the server: the same stage and the same 15 seconds each time. StateTick
  // is called by hand so that the screen reads them at once, without waiting for a frame.
  const auto secondsAfterPush = [&] {
    ServerState(User()).StateData.SetValue(static_cast<int>(PvpPlayer::Stage::MakingDecision));
    ServerState(User()).Timer.SetValue(15'000);
    screen.StateTick();
    return static_cast<double>(screen.TimeLeft.Value()) / 1000;
  };
  // Ready is the state before the decision, so the push that follows counts as the start of a new
  // encounter and gives the full 15 seconds.
  connection.SetState(ClientPvpState::Ready);
  EXPECT_NEAR(secondsAfterPush(), 15, 0.1);
  // Five seconds pass in the middle of the decision. The same push must then leave 15 - 5 = 10
  // seconds, since it is a repetition and not a new encounter.
  connection.SetState(ClientPvpState::MakingDecision);
  Player.FramesFor(5);
  EXPECT_NEAR(secondsAfterPush(), 10, 0.1);
  // Back in Ready, the very same values are new again and bring 15 seconds.
  connection.SetState(ClientPvpState::Ready);
  EXPECT_NEAR(secondsAfterPush(), 15, 0.1);
}

TEST_F(Pvp, AnOpponentWhoseLooksCantBeReadHasNobodyElses) {
  Player.ExpectsErrors = true;
  Start();
  Shared::ByteData& skin = Get<PvpLoader>().EnemyStyle().SkinColorIndex;
  // Stands for what an earlier opponent left behind. Without a value other than 0 here, the check
  // for 0 below would pass even if nothing were reset.
  skin.SetValue(2);  // of the one before
  Shared::ByteArrayData& sent = User().ReadOnly().PvpCombat.Opponent.CustomizeData;
  // Clears the looks as soon as they arrive. Clearing them is a change as well and calls this
  // listener again, so the test for a value is what ends the recursion.
  const Framework::Listener lose(sent.Changed, [&] {
    if (sent.Value()) sent.SetValue({});
  });
  RollToPvp();
  Player.Wait("PvpScreen/Decision");
  EXPECT_EQ(skin.Value(), 0);
  EXPECT_THAT(Player.Errors, testing::ElementsAre(HasSubstr("looks can't be read")));
  Player.Frames(30);
  Look("rival");
  Player.Click("HostileButton");
  Player.Wait("PvpRewardScreen/Collect");
  ExpectPaidOnceAndAtRest();
}

// The server then waits a little longer than it says, because a decision may still be on its way.
TEST_F(Pvp, OtherNewsInTheLastSecondDoesNotCallItOff) {
  Start();
  PvpPlayer ann(Play.Services, "ann");
  Meet(ann);
  Player.Wait("PvpScreen/Decision");
  // Below 300 ms the client is about to leave the decision by itself, so the unrelated change of
  // the language arrives just as the time runs out. Neither player has pressed a button.
  Player.WaitUntil([&] { return Get<PvpScreenModel>().TimeLeft.Value() < 300; }, "the last second");
  Play.Services.Room.ChangeAndStore([&] { ServerUser().ReadOnly().Language.SetValue("de"); });
  Player.Wait("PvpRewardScreen/Collect");
  ExpectPaidOnceAndAtRest();
}

TEST_F(Pvp, ADuelIsShownAlsoIfTheMachineHasSleptInTheArena) {
  Start();
  RollToPvp();
  Player.Click("HostileButton");
  // The decision must have reached the server before the long step, or the five minutes would pass
  // with the duel undecided.
  WaitForServer();
  // The five minutes come as one step, so the client has no frames in between in which to show the
  // fight at its normal pace.
  Application->Frames().Step(std::chrono::minutes(5));
  Player.Wait("PvpRewardScreen/Collect");
  ExpectPaidOnceAndAtRest();
}

// The parameter is the script that leads to the moment at which the server loses the encounter.
struct LostPvp : Pvp, testing::WithParamInterface<const char*> {};

TEST_P(LostPvp, LeadsBackToABoardThatRollsToTheNext) {
  Player.Patience = 60;
  Start();
  RollToPvp();
  Player.Run(GetParam());
  WaitForServer();
  // Both are changed on the server only. The client has to learn of it from the next state it
  // receives, and to find its way out of the loading or the arena without a result.
  ServerUser().PvpData().PvpAwaiting.SetValue(-1);
  LocalServer::ClearEncounter(Play.Services.Room.PlayerOf("player1"));
  Player.WaitUntil([&] { return User().PvpData().PvpAwaiting.Value() < 0; }, "the end");
  Player.Run("until DiceButton\ngone PvpScene");
  WaitForServer();
  // The lost encounter has paid nothing, so the count of exactly one payment at the end belongs to
  // this second one.
  RollToPvp();
  Player.Click("HostileButton");
  ExpectPaidOnceAndAtRest();
}

INSTANTIATE_TEST_SUITE_P(Pvp, LostPvp, testing::Values("wait PvpNotification", "wait PvpScreen/Decision"),
                         ([](const auto& test) { return std::array{"InTheDark", "InTheArena"}[test.index]; }));

TEST_F(Pvp, AServerThatForgetsItsConnectionsInTheArenaPaysOnce) {
  Start();
  RollToPvp();
  Player.Wait("PvpScreen/Decision");
  // What the client has sent so far is settled before the restart, so the click on the button is
  // the command that meets a server without connections.
  WaitForServer();
  Play.Services.Game.Restart();
  Player.Click("HostileButton");
  ExpectPaidOnceAndAtRest();
}

TEST_F(Pvp, WhatComesUpByItselfWaitsForTheBoard) {
  Start();
  RollToPvp();
  Player.Wait("PvpNotification");
  bool cameUp = false;
  // This popup may come up on any path, so it would appear in the arena too if encounters didn't
  // hold it back.
  Get<PopupManager>().AddRootPopup(std::make_unique<SimpleTaskExecutor>(
      [&](PopupTriggerEvent) -> Awaiter<> {
        cameUp = true;
        co_return;
      },
      10, PopupTriggerEvent::AnyPath, false));
  // Its gift comes up over a window of the player's own, but not here.
  for (Shared::IUser* side : {&ServerUser(), &User()}) side->GetCounter("menu_open").SetAmount(1);
  // Binding the account earns a gift, whose reward screen is checked for on each look until the
  // arena is up.
  Get<SocialBindingModel>().SetBindUserId(Network::SocialType::Facebook, "ann");
  Player.WaitUntil(
      [&] {
        EXPECT_FALSE(Player.Shown("RewardScreen"));
        return Player.Shown("PvpScreen/Decision");
      },
      "the arena");
  Player.Click("HostileButton");
  Player.Wait("PvpRewardScreen/Collect");
  EXPECT_FALSE(cameUp);
  // The order matters: the gift's window comes up on the board and is collected first, and the
  // popup may follow only then.
  Player.Run("pressing Collect\nuntil DiceButton\nclick RewardScreen/Collect");
  Player.WaitUntil([&] { return cameUp; }, "the popup");
  EXPECT_FALSE(Player.Shown("PvpScene"));
}

TEST_F(Pvp, TheWindowsOfTheBoardMakeWay) {
  Start();
  std::vector<SingletonViewModelBase*> windows;
  for (auto* window : ScreenContext::Current().ViewModels().GetAllOfType<SingletonViewModelBase>()) {
    // The windows are found by their interfaces, not by a list of names, so a new window that
    // closes for an encounter is included by itself.
    if (dynamic_cast<IClosesAtPvpAlarm*>(window) || dynamic_cast<IClosesAtPvpStart*>(window)) windows.push_back(window);
  }
  // A fixed number guards the search. If a window lost its interface it would drop out of the
  // list, and the check at the end would pass without it.
  ASSERT_EQ(windows.size(), 6u);
  // Opens the windows as the roll is made, which is later than the click on the dice and so just
  // before the encounter has to close them.
  const Framework::Listener opensThem(User().Metadata().Actions.Get("dice_roll").OnMade, [&](auto&&...) {
    for (auto* window : windows) window->Show();
  });
  RollToPvp();
  Player.Wait("PvpScreen/Decision");
  for (const auto* window : windows) EXPECT_FALSE(window->IsShowed());
}

TEST_F(Pvp, TheRulesGoAtATouchOnlyAndTheChoiceStays) {
  Start();
  RollToPvp();
  // The back key must leave the rules open, while a touch on the chat button closes them. Three
  // rounds show that they can be opened again each time.
  for (int time = 1; time <= 3; ++time) {
    Player.Run("click InfoButton\nwait PvpScreen/Rules\nframes 20\nback\nframes 20");
    EXPECT_TRUE(Player.Shown("PvpScreen/Rules"));
    Player.Run("click ChatButton\ngone PvpScreen/Rules\nframes 5");
  }
  Player.Run("click FriendlyButton\nwait FriendlySelected");
}

TEST_F(Pvp, EachOfARunSaysHowItEnded) {
  Start();
  for (int duel = 1; duel <= 3; ++duel) {
    RollToPvp();
    Player.Click("HostileButton");
    Player.Wait("PvpRewardScreen/Collect");
    // The board must be back before the next roll, since RollToPvp clicks the dice button right
    // away.
    Player.Run("pressing Collect\nuntil DiceButton");
    EXPECT_EQ(User().GetCounter("pvp_applied_count").Amount(), duel);
  }
}

// A server that is late may send the result of an earlier encounter too.
TEST_F(Pvp, OfTwoResultsInOneArenaTheSecondIsPaidOnTheBoard) {
  Start();
  RollToPvp();
  Player.Click("HostileButton");
  const auto& results = ServerUser().ReadOnly().PvpCombatResults;
  Player.WaitUntil([&] { return results.ServerIndex.Value() == 1; }, "the result");
  Shared::PvpCombatResultData copy;
  // Takes a copy of the real result, so that the second one is complete and can be paid like the
  // first.
  copy.Set(results.Events[0]);
  Player.Wait("PvpRewardScreen/Collect");
  // The second result arrives while the first is on the screen. It must not replace it or be
  // dropped, but wait until the board is back.
  Play.Services.Room.ChangeAndStore(
      [&] { LocalServer::AddReport(ServerUser().ReadOnly().PvpCombatResults).Set(copy); });
  Player.Run("pressing Collect\nuntil DiceButton");
  Player.WaitUntil([&] { return User().GetCounter("pvp_applied_count").Amount() == 2; }, "the payment");
  WaitForServer();

  // Another duel shows that the additional result hasn't shifted the order of results: this one is
  // shown in its own arena, and the count goes from 2 to 3.
  RollToPvp();
  Player.Click("HostileButton");
  Player.Wait("PvpRewardScreen/Collect");
  Player.Run("pressing Collect\nuntil DiceButton");
  EXPECT_EQ(User().GetCounter("pvp_applied_count").Amount(), 3);
}

// The parameter is the script played in the encounter before the game is restarted.
struct PvpRestarts : Pvp, testing::WithParamInterface<const char*> {};

TEST_P(PvpRestarts, PayOnceAndTheBoardRolls) {
  Start();
  RollToPvp();
  Player.Run(GetParam());
  Restart();
  ExpectPaidOnceAndAtRest();
}

// The moments go from the first frame to the middle of the fight. The names are picked by index
// and must keep this order.
INSTANTIATE_TEST_SUITE_P(Pvp, PvpRestarts,
                         testing::Values("frames 1", "wait AirdropRootRewards", "click HostileButton",
                                         "click HostileButton\ngone PvpScreen/Decision\nframes 40"),
                         ([](const auto& test) {
                           return std::array{"AtOnce", "WithThePrizeInSight", "Decided", "InTheFight"}[test.index];
                         }));

TEST_F(Pvp, WhoeverStartsAnewIsPaidWhileTheOtherStillDecides) {
  Start();
  PvpPlayer ann(Play.Services, "ann");
  Meet(ann);
  Player.Click("HostileButton");
  WaitForServer();
  const std::int64_t before = Wealth();
  Restart();
  ExpectPaidOnceAndAtRest();
  // A loser gets 20, so a gain above that shows that the player was paid as the winner, although
  // the other hadn't decided yet.
  EXPECT_GT(Wealth(), before + 20);
  // The early payment of one side must not end the encounter for the other, whose decision is
  // still accepted.
  EXPECT_EQ(ann.ShownStage(), PvpPlayer::Stage::MakingDecision);
  EXPECT_TRUE(ann.Decide("attack"));
}

TEST_F(Pvp, WhoeverKeepsSilentIsChosenForAsTheirTimeEnds) {
  Start();
  RollToPvp();
  Player.Wait("PvpScreen/Decision");
  Player.Patience = 30;
  std::int64_t left = 0;
  // Each look stores the time left until the choice appears, so the variable keeps the last value
  // before it. The choice is made about 500 ms before the end, which leaves time for it to reach
  // the server.
  Player.WaitUntil(
      [&] {
        if (Player.Shown("FriendlySelected")) return true;
        left = Get<PvpScreenModel>().TimeLeft.Value();
        return false;
      },
      "the choice");
  EXPECT_NEAR(static_cast<double>(left), 500, 50);
}

TEST_F(Pvp, WhileTheDiceRollByThemselvesTheChoiceIsStillThePlayers) {
  Start();
  for (int duel = 0; duel < 3; ++duel) {
    // Nobody clicks the dice here, so the encounter is scheduled before the automatic rolls are
    // switched on; otherwise the first of them could go elsewhere.
    for (Shared::IUser* user : {&User(), &ServerUser()}) user->PvpData().IsPvpScheduled.SetValue(true);
    Get<ClientData>().IsAutoDiceRoll.SetValue(true);
    Player.Wait("PvpScreen/Decision");
    Player.Frames(Player.FramesOf(15));
    ASSERT_TRUE(Player.Shown("PvpScreen/Decision"));
    EXPECT_FALSE(Player.Shown("FriendlySelected"));
    EXPECT_FALSE(Player.Shown("HostileSelected"));
    Player.Run("click HostileButton\nwait PvpRewardScreen");
    // Switched off before the result is collected, so that no roll starts on the board before the
    // next round has scheduled its encounter.
    Get<ClientData>().IsAutoDiceRoll.SetValue(false);
    Player.Run("pressing Collect\nuntil DiceButton");
  }
}

TEST_F(Pvp, WhoeverGreetsAnAttackerSeesTheTimeRunOut) {
  Start();
  PvpPlayer ann(Play.Services, "ann");
  Meet(ann);
  Player.Wait("PvpScreen/Decision");
  ASSERT_TRUE(ann.Decide("attack"));
  Player.Run("wait EnemyProfile/Ready\nframes 60");
  const PvpScreenModel& screen = Get<PvpScreenModel>();
  // Enough of the bar must be left at the moment of greeting, or it would be nearly empty anyway
  // and the test couldn't tell a jump from a normal end.
  ASSERT_GT(screen.TimerLeftProgress.Value(), 0.4f);
  Player.Click("FriendlyButton");
  Player.WaitUntil([&] { return screen.TimeLeft.Value() <= 3000; }, "the last seconds");
  float shown = screen.TimerLeftProgress.Value();
  // Compares the bar frame by frame. From 0.50 it may go to 0.46 in one frame but not to 0.40, so
  // it has to run out evenly to below 0.1 instead of vanishing or jumping.
  for (; Player.Shown("TimeoutProgressBar"); Player.Frames(1)) {
    EXPECT_NEAR(screen.TimerLeftProgress.Value(), shown, 0.04f);
    shown = screen.TimerLeftProgress.Value();
  }
  EXPECT_LT(shown, 0.1f);
  Player.Wait("PvpRewardScreen/Collect");
}

TEST_F(Pvp, WhatWasSettledMeanwhileIsPaidSilently) {
  StartAt = "board+pvp+friends";
  Start();
  PvpPlayer ann(Play.Services, "ann");
  Meet(ann);
  Player.Click("HostileButton");
  // The decision must be stored before the game quits, since the duel is then settled on the
  // server without this client.
  WaitForServer();
  Quit();
  ASSERT_TRUE(ann.Decide("greet"));
  Play.Pass(std::chrono::minutes(1));
  Play.Services.Serve();
  Start();
  Player.WaitUntil([&] { return User().GetCounter("pvp_applied_count").Amount() == 1; }, "the payment");
  Player.Frames(30);
  EXPECT_FALSE(Player.Shown("RewardScreen"));
  EXPECT_TRUE(Player.Shown("TimelineAction")) << "the news tell of it";
  ExpectPaidOnceAndAtRest();
}

TEST_F(Pvp, ADuelIsPaidOnceWheneverTheGameIsKilled) {
  StartAt = "board+pvp+friends";
  Start();
  const char* const decided = "click HostileButton\ngone PvpScreen/Decision";
  // Where the game is killed. The loop takes duel % 6, so it begins with "decided" at duel 1 and
  // comes to "undecided" last, at duel 6.
  const std::pair<const char*, std::string> moments[] = {{"undecided", ""},
                                                         {"decided", "click HostileButton\nwait HostileSelected"},
                                                         {"settled", decided},
                                                         {"in the fight", std::string(decided) + "\nframes 60"},
                                                         {"at the result", "click HostileButton\nwait Collect"},
                                                         {"shared", "click FriendlyButton\nwait Collect"}};
  for (int duel = 1; duel <= std::ssize(moments); ++duel) {
    const auto& [moment, script] = moments[duel % std::size(moments)];
    SCOPED_TRACE(fmt::format("{} {}", duel, moment));
    // True for "undecided" and "decided", where the game is killed before the player could see
    // that the duel was settled. Only these two are told as news.
    const bool isMissed = duel % std::size(moments) < 2;
    for (Shared::IUser* user : {&User(), &ServerUser()}) user->PvpData().IsPvpScheduled.SetValue(true);
    // Its first rolls may lead past a fork.
    Bot(*this, {.Restarts = false, .OnlyRolls = true}).StopAt([&] {
      return User().PvpData().PvpAwaiting.Value() >= 0;
    });
    Player.Wait("PvpScreen/Decision");
    // Noted after the rolls on the way to the arena, because these change the wealth too.
    const std::int64_t before = Wealth();
    Player.Run(script);
    WaitForServer();
    std::int64_t won = 0;
    // The first start brings the payment. The second must bring neither another payment nor the
    // news again, so the gain is still compared with the one from the first.
    for (int start = 0; start < 2; ++start) {
      Kill();
      Start();
      Player.WaitUntil([&] { return User().GetCounter("pvp_applied_count").Amount() == duel; }, "the payment");
      WaitForServer();
      Player.Frames(30);
      EXPECT_FALSE(Player.Shown("RewardScreen"));
      EXPECT_EQ(Player.Shown("FriendsScreen") != nullptr, isMissed && start == 0) << "only news of a missed one";
      // A minute may bring one energy.
      if (start == 0) won = Wealth() - before;
      EXPECT_GE(won, 2);
      EXPECT_NEAR(Wealth() - before, won, 1);
    }
  }
}

TEST_F(Pvp, AFirstDuelThatBeginsAnewIsUndecided) {
  Start();
  // Makes the opponent the one of the first duel, on both sides. Unlike other encounters, which a
  // restart settles and pays, this one begins again.
  for (Shared::IUser* user : {&User(), &ServerUser()})
    user->PvpData().BotCombatId.SetValue(&user->Metadata().PvpCombats.Get("first"));
  RollToPvp();
  Player.Click("HostileButton");
  Player.Wait("HostileSelected");
  Restart();
  Player.Wait("PvpScreen/Decision");
  EXPECT_FALSE(Player.Shown("HostileSelected"));
}

TEST_F(Pvp, AResultThatIsThereBeforeTheArenaIsStillShown) {
  Start();
  PvpPlayer ann(Play.Services, "ann");
  Meet(ann);
  // She waits for the other, then decides against the server in their place, and both keep silent.
  for (const int seconds : {11, 33}) {
    // The clock jumps without the client playing the time in between. The single frame after each
    // jump lets the two sides act on it before the next.
    Play.Pass(std::chrono::seconds(seconds));
    Player.Frames(1);
  }
  // The result is there although the arena isn't, which is the case to be tested; the next line
  // makes sure that it hasn't been reached by chance.
  Player.WaitUntil([&] { return PvpExtensions::HasUnusedPvpResult(User()); }, "the result");
  ASSERT_FALSE(Player.Shown("PvpScene"));
  Player.Wait("PvpRewardScreen/Collect");
  ExpectPaidOnceAndAtRest();
}

// The parameters are a content file, the text to replace in it, and the replacement, which must
// also appear in the error.
struct PvpFailedLoads : Pvp, testing::WithParamInterface<std::array<const char*, 3>> {};

TEST_P(PvpFailedLoads, LeadBackToABoardThatPays) {
  const auto [file, text, by] = GetParam();
  // Has to come before Start, so that the game loads the changed content and looks for something
  // that doesn't exist.
  ChangeContent(file, text, by);
  Player.ExpectsErrors = true;
  Start();
  RollToPvp();
  Player.WaitUntil([&] { return User().GetCounter("pvp_applied_count").Amount() == 1; }, "the prize");
  EXPECT_THAT(Player.Errors, testing::Contains(HasSubstr(by)));
  ExpectPaidOnceAndAtRest();
  Bot(*this, {.OnlyRolls = true}).Play(1);  // the board takes touches again
}

// The first text runs from inside one quoted name into the next, so two arenas become the single
// \"LostArena\" and no other can be chosen. The second includes its quotes, so longer names that
// contain PvpScreen stay as they are.
INSTANTIATE_TEST_SUITE_P(Pvp, PvpFailedLoads,
                         testing::Values(std::array{"Board/Areas/Forest.set.json", "ClearingArena\", \"JunctionArena",
                                                    "LostArena"},
                                         std::array{"Screens/PvpScreens.json", "\"PvpScreen\"", "\"LostScreen\""}),
                         ([](const auto& test) { return std::array{"Arena", "Screen"}[test.index]; }));

// Server and clients keep in step through files in the server's folder. For duel 0 the clients
// write ann0 and bob0, and the server answers with go0 once it has seen both; then they roll.
TEST(PvpProcesses, TwoClientsAtOneServerChatAndAgreeOnEachOfThreeMirroredDuels) {
  constexpr int Duels = 3;
  SharedServer server("board+pvp");
  const auto play = [&](const std::string& name, const std::array<const char*, Duels>& scripts) {
    Engine::DeviceInfo::Current().Language = "en";
    server.PlayAs(name, [&](Engine::Player& player) {
      for (int duel = 0; duel < Duels; ++duel) {
        // The schedule is changed by hand and not by a command, so commands from the last duel
        // must be through first, and the file that reports this client as ready comes after both.
        player.WaitUntil([] { return SessionScope()->Resolve<CommandManagerModel>().Count() == 0; }, "the server");
        SessionScope()->Resolve<Shared::IUser>().PvpData().IsPvpScheduled.SetValue(true);
        Engine::Files(server.Folder).Write(name + std::to_string(duel), "");
        LocalServer::WaitUntil("both are there", [&] { return exists(server.Folder / ("go" + std::to_string(duel))); });
        player.Run(scripts[duel]);
        player.Wait("PvpRewardScreen/Collect");
        std::puts(player.TextOf("PvpRewardScreen/Title").c_str());
        player.Run("pressing Collect\nuntil DiceButton");
      }
      std::puts("back on the board");
      std::fflush(stdout);
    });
  };
  // Ann waits for Bob's \"peace\" before she attacks, and Bob for her \"hands up\" before he
  // answers, so the chat has crossed both ways before the first duel is decided.
  LocalServer::Process ann(server.Folder / "ann.log", [&] {
    play("ann", {"click DiceButton\nclick ChatButton\ntype hands up\nenter\nwait EnemyBubble/Body=peace\n"
                 "click HostileButton",
                 "click DiceButton\nclick HostileButton", "click DiceButton\nclick FriendlyButton"});
  });
  LocalServer::Process bob(server.Folder / "bob.log", [&] {
    play("bob", {"click DiceButton\nwait EnemyBubble/Body=hands up\nclick ChatButton\ntype peace\nenter\n"
                 "click FriendlyButton",
                 "click DiceButton\nclick HostileButton", "click DiceButton\nclick FriendlyButton"});
  });
  // Also stops when both clients have ended, so a failure in them can't keep the server waiting
  // for a file or a stage that never comes.
  const auto serveUntil = [&](const std::function<bool()>& condition) {
    server.ServeUntil([&] { return condition() || (ann.Status() && bob.Status()); });
  };
  const std::vector<LocalServer::Player*>& players = server.Services->Room.Online();
  for (int duel = 0; duel < Duels; ++duel) {
    const std::string number = std::to_string(duel);
    serveUntil([&] { return exists(server.Folder / ("ann" + number)) && exists(server.Folder / ("bob" + number)); });
    // The server's copies are scheduled before the go file is written, because a client may roll
    // as soon as that file exists.
    for (LocalServer::Player* player : players) player->State().PvpData().IsPvpScheduled.SetValue(true);
    Engine::Files(server.Folder).Write("go" + number, "");
    serveUntil([&] {
      return !players.empty() &&
             PvpExtensions::ServerState(players[0]->State()).State() == PvpPlayer::Stage::MakingDecisionSpeedUp;
    });
    // Moves the server's clock on by 3000 for each duel, to 3000, 6000 and 9000 after the start,
    // and only once both decisions are in.
    server.Now.Set(SteppedGame::StartTime + 3000 * (duel + 1));
  }
  // The condition never holds, so the server goes on serving until both clients have ended.
  serveUntil([] { return false; });
  // The first duel has a different title for each side, and the other two must have the same. The
  // text in between is free, but the last three lines must follow each other directly.
  for (const auto& [client, title] : {std::pair(&ann, "Victory!"), std::pair(&bob, "Defeat")}) {
    EXPECT_THAT(client->Output(), testing::ContainsRegex(std::string(title) + "(.|\n)*Both are down\nYou share it!\n"
                                                                              "back on the board"));
  }
  for (const char* uid : {"player1", "player2"}) {
    const Shared::IUser& user = server.Services->Room.PlayerOf(uid).State();
    EXPECT_EQ(user.GetCounter("pvp_applied_count").Amount(), Duels);
    EXPECT_EQ(user.ReadOnly().Mailbox.GetMails().size(), 3u);
  }
}

TEST_F(Pvp, HalfOfEachAirdropIsAPrizeAndNothingIsLost) {
  Start();
  Shared::IUser& user = User();
  // The multiplier is set before the award, which reads it, and the gain is measured on the same
  // user each time, so the prizes simply add up.
  const auto pay = [&](const Shared::AirdropRewardVariant& prize, double part) {
    const std::int64_t before = Wealth();
    user.GetCounter<Shared::DoubleCounterData>("pvp_reward_mult").SetDoubleAmount(part);
    prize.Reward->Award(user);
    return Wealth() - before;
  };
  for (const Shared::AirdropRewardVariant& prize : user.Metadata().AirdropRewards.Get("default").Rewards) {
    const std::int64_t half = pay(prize, 0.5);
    EXPECT_GT(half, 0) << prize.Id;
    // Twice the half must be exactly the whole. A prize of 30 gives 15 and 30; one of 25 can't
    // pass, because no whole number doubled makes 25.
    EXPECT_EQ(pay(prize, 1), half * 2) << prize.Id;
  }
}

TEST(AirdropReel, ShowsThePrizeOnceAmongDecoysOfWhichNoNeighboursAreAlike) {
  using enum Shared::AirdropRewardType;
  using Reel = AirdropRewardsRollerViewModel;
  const auto metadata = LocalGame::LoadConfiguration();
  const Shared::AirdropRewardsDescription& airdrop = metadata->AirdropRewards.Get("default");
  // A fixed seed makes a failure repeatable, while the 200 rounds go through the prizes in turn by
  // the remainder of i.
  Tools::Random random(1);
  for (std::size_t i = 0; i < 200; ++i) {
    const Shared::AirdropRewardVariant& prize = airdrop.Rewards[i % airdrop.Rewards.size()];
    auto reel = Reel::FillReel(airdrop, prize, random);
    ASSERT_EQ(reel.size(), 9u);
    // Must be checked while the reel is whole: taking out the prize at index 1 makes neighbours of
    // the entries at 0 and 2, which may be alike.
    ASSERT_EQ(std::ranges::adjacent_find(reel), reel.end());
    ASSERT_EQ(reel[1], &prize);
    // Removing exactly one entry proves that the prize isn't among the decoys as well. The counts
    // below are then taken from the 8 decoys alone.
    ASSERT_EQ(std::erase(reel, &prize), 1u);
    const auto count = [&](auto type) { return std::ranges::count(reel, type, &Shared::AirdropRewardVariant::Type); };
    ASSERT_THAT(count(Fake), testing::AnyOf(2, 3, 4));
    ASSERT_THAT(count(Epic), testing::AnyOf(1, 2));
  }
}

}  // namespace
}  // namespace Zendrik::Game
