// The server's side of an encounter.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cmath>
#include <numeric>
#include <regex>

#include "Engine/Tests/TemporaryFolder.h"
#include "LocalGame/RandomMoves.h"
#include "LocalServer/Friends/Friendships.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "LocalServer/Pvp/Fighters.h"
#include "LocalServer/Tests/PvpPlayer.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Combats/CombatProcessor.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;
using Stage = PvpPlayer::Stage;

// Plays encounters between clients and a server that live in this process, on a clock that moves
// when the test says so. A test calls StartServer, lets Ann roll to an encounter alone or through
// Pair, then goes through Ready and Decide, lets time go by with Pass, and collects the outcome
// with Pay. Nothing waits for real time, so the limits can be checked to the tick. The players
// depend on the services, and the services on the clock and the folder.
class Pvp : public testing::Test {
 protected:
  Pvp() { _now.Set(1'700'000'000'000); }

  // The players go first, as they are connected to the services that emplace destroys. The old
  // services are gone before the new ones open the folder. So a name used again restarts a server
  // on its saved data, while a new name begins with nothing. Ann is signed in here; Bob is up to
  // the test.
  void StartServer(const std::string& name) {
    _ann.reset();
    _bob.reset();
    _services.emplace(_folder / name, ServicesOptions{.Seed = 5, .Now = &_now, .StartAt = "board+pvp+inventory+base"});
    _ann.emplace(*_services, "ann");
  }
  void Pass(std::int64_t ms) {
    // Serves tick by tick, so that nothing due in between is skipped. A remainder shorter than a
    // tick counts as a whole one.
    for (; ms > 0; ms -= UserRoom::TickMs) {
      _now.Set(_services->Room.Now() + UserRoom::TickMs);
      _services->Serve();
    }
  }
  void Pair() {
    _bob.emplace(*_services, "bob");
    ASSERT_TRUE(_ann->RollToPvp() && _bob->RollToPvp());
    Pass(250);
    ASSERT_EQ(_ann->Shown().Opponent.UserInfo.PublicId.Value(), _bob->Id);
  }
  // The icon of the mail about it, or that there is none.
  static std::string Pay(PvpPlayer& player) {
    // Besides collecting, this checks what has to hold for every payment: the client has foreseen
    // the very state that the server reached, the server refuses the same action a second time,
    // and no result is left over.
    if (!player.Make("pvp")) return "unpaid";
    EXPECT_EQ(DifferenceOf(ImageOf(player.User()), player.AtServer().State()), "");
    EXPECT_TRUE(player
                    .Send(ActionMakeRequest(player.Metadata().Actions.Enum(), player.Metadata().Actions.Get("pvp"),
                                            player.User().Time().Now()))
                    .IsLeft());
    EXPECT_EQ(player.User().ReadOnly().PvpCombatResults.Events.Count(), 0);
    const std::vector<MailData*> mails = player.User().ReadOnly().Mailbox.GetMails();
    // The whole mailbox counts, so a player paid for a second encounter may give "several".
    if (mails.size() > 1) return "several";
    return mails.empty() ? "nothing" : std::string(dynamic_cast<MailWithUserData&>(*mails[0]).IconID());
  }

  Engine::TemporaryFolder _folder;
  // The services keep a pointer to this clock, so it is declared before them and outlives them.
  SetNow _now;
  std::optional<LocalServices> _services;
  std::optional<PvpPlayer> _ann, _bob;
};

TEST_F(Pvp, TwoPlayersGetMirroredResultsForEachPairOfDecisions) {
  // They are equals: the first shot wins, and two attackers both fall.
  const std::string deal = "pvp_deal_action", win = "pvp_win_action", defeat = "pvp_lose_action";
  // Ann's decision, Bob's, what she gets and what he gets. An empty decision is none, and it loses
  // to an attack just as a greeting does.
  const std::string cases[][4] = {
      {"greet", "greet", deal, deal},       {"attack", "greet", win, defeat}, {"greet", "attack", defeat, win},
      {"attack", "attack", defeat, defeat}, {"", "attack", defeat, win},      {"", "", deal, deal},
  };
  for (const auto& [anns, bobs, annGets, bobGets] : cases) {
    SCOPED_TRACE(anns + "/" + bobs);
    StartServer(anns + "-" + bobs);
    Pair();
    int told = 0;
    const Listener hears(_ann->Events.PvpOpponentDecided.Handler, [&](Unit) { ++told; });
    // Being ready twice is accepted but doesn't count for the other player, so the stage stays.
    ASSERT_TRUE(_ann->Ready() && _ann->Ready());
    EXPECT_EQ(_ann->ShownStage(), Stage::WaitForPlayerReady);
    ASSERT_TRUE(_bob->Ready());
    EXPECT_EQ(_ann->Shown().State.Timer.Value(), 30'000);
    // He changes his mind.
    ASSERT_TRUE(_bob->Decide(bobs.empty() ? "" : "greet") && _ann->Decide(anns) && _bob->Decide(bobs));
    // Ann hears once that he has decided, although he chose twice, and nothing if he never did.
    EXPECT_EQ(told, !bobs.empty());
    // Once both have decided, 3 seconds remain: 2'750 and the 250 below. If Ann doesn't decide,
    // the shown 30 seconds run out and 2 more pass, 31'750 and 250, without the stage of the
    // speed-up.
    Pass(anns.empty() ? 31'750 : 2'750);
    EXPECT_EQ(_ann->ShownStage(), anns.empty() ? Stage::MakingDecision : Stage::MakingDecisionSpeedUp);
    Pass(250);
    EXPECT_EQ(Pay(*_ann), annGets);
    EXPECT_EQ(Pay(*_bob), bobGets);
  }
}

TEST_F(Pvp, AMadeUpPlayerStepsInForWhoeverFindsNobodyAndTheTimerSaysWhatRemains) {
  StartServer("server");
  _bob.emplace(*_services, "bob");
  // Each step is refused out of its turn: being ready before there is an encounter, deciding
  // before there is an opponent, and rolling on during the search.
  EXPECT_FALSE(_ann->Ready());
  ASSERT_TRUE(_ann->RollToPvp() && _ann->Ready());
  EXPECT_FALSE(_ann->Decide("attack"));
  EXPECT_FALSE(_ann->Make("dice_roll"));
  // She waits longer for one who is on their way.
  _bob->AtServer().State().PvpData().IsPvpScheduled.SetValue(true);
  // With Bob on his way the search takes 8 seconds: it still goes on after 7'750 and is over 250
  // later. Ann was ready beforehand, so the decision begins at once.
  Pass(7'750);
  EXPECT_EQ(_ann->ShownStage(), Stage::SearchOpponent);
  Pass(250);
  EXPECT_EQ(_ann->ShownStage(), Stage::MakingDecision);
  EXPECT_TRUE(FindMadeUpPlayer(_ann->Shown().Opponent.UserInfo.PublicId.Value()));
  _bob->AtServer().State().PvpData().IsPvpScheduled.SetValue(false);

  // The line is cut, and the clock goes on.
  _ann->Leave();
  Pass(4'000);
  _ann->Reconnect();
  // 30'000 less the 4'000 that went by while she was away.
  EXPECT_EQ(_ann->Shown().State.Timer.Value(), 26'000);
  ASSERT_TRUE(_ann->Decide("attack"));
  _ann->Leave();
  // With the 4'000 before, this makes 13'250, the time that other tests here also give a made-up
  // player to decide and the fight to end. Ann attacks, so a deal is impossible.
  Pass(9'250);
  _ann->Reconnect();
  EXPECT_THAT(Pay(*_ann), testing::AnyOf("pvp_win_action", "pvp_lose_action"));
}

TEST_F(Pvp, TheSearchGoesOnForWhoeverIsAFewTilesFromAnEncounter) {
  // Bob stands on tile 10 and his encounter is at 15 or at 50. After the same 6 seconds Ann still
  // waits for him in the first case and has been given somebody else in the second. She hasn't
  // said that she is ready, so it stops at that stage.
  for (const auto& [tiles, stage] : {std::pair(5, Stage::SearchOpponent), {40, Stage::WaitForPlayerReady}}) {
    SCOPED_TRACE(tiles);
    StartServer(std::to_string(tiles));
    IUser& bob = _bob.emplace(*_services, "bob").AtServer().State();
    bob.PvpData().IsPvpCycleClosed.SetValue(false);
    bob.GetCounter("pvp_cycle_current_tile").SetAmount(10);
    bob.GetCounter("pvp_at_tile").SetAmount(10 + tiles);
    ASSERT_TRUE(_ann->RollToPvp());
    Pass(6'000);
    EXPECT_EQ(_ann->ShownStage(), stage);
  }
}

TEST_F(Pvp, NoFriendStepsInForAMadeUpPlayerHoweverManyThereAre) {
  StartServer("server");
  // Looks the list up at each use and returns a reference, so that Add changes the server's own.
  const auto friends = [&]() -> auto& { return FriendsOf(_ann->AtServer()).Friends; };
  for (const MadeUpPlayer& person : MadeUpPlayers().first(16)) friends().Add(person.PublicId);
  for (int time = 0; time < 3; ++time) {
    ASSERT_TRUE(_ann->RollToPvp() && _ann->Ready());
    // Long enough for somebody to step in and decide, yet within Ann's 30 seconds, so her greeting
    // below still counts and leaves 3 seconds.
    Pass(15'000);
    const std::int64_t met = _ann->Shown().Opponent.UserInfo.PublicId.Value();
    EXPECT_TRUE(FindMadeUpPlayer(met));
    EXPECT_FALSE(friends().ContainsKey(met));
    ASSERT_TRUE(_ann->Decide("greet"));
    Pass(3'000);
    // Paying clears the way for the next round. The mails pile up, so the test asks just whether
    // she was paid.
    EXPECT_NE(Pay(*_ann), "unpaid");
  }
}

TEST_F(Pvp, WhoeverDecidesAtTheEndStillHasTheTimeThatIsLeftToTwoWhoHaveDecided) {
  StartServer("server");
  Pair();
  ASSERT_TRUE(_ann->Ready() && _bob->Ready() && _bob->Decide("greet"));
  // Half a second of the 30 is left. Her decision sets the timer to the usual 3'000 for two who
  // have decided, so it goes up here.
  Pass(29'500);
  ASSERT_TRUE(_ann->Decide("greet"));
  EXPECT_EQ(_ann->Shown().State.Timer.Value(), 3'000);
  Pass(2'750);
  EXPECT_EQ(_ann->ShownStage(), Stage::MakingDecisionSpeedUp);
  Pass(250);
  EXPECT_NE(Pay(*_ann), "unpaid");
}

TEST_F(Pvp, ADecisionThatComesLateStandsWhereNobodyHasWaitedForIt) {
  for (const bool beginsAnew : {false, true}) {
    SCOPED_TRACE(beginsAnew);
    StartServer(beginsAnew ? "anew" : "server");
    ASSERT_TRUE(_ann->RollToPvp() && _ann->Ready());
    // Nobody else is signed in, so a made-up player has stepped in without any time passing.
    ASSERT_EQ(_ann->ShownStage(), Stage::MakingDecision);
    _ann->Leave();
    Pass(60'000);
    // The client accepts this while it is cut off, long after the 30 seconds. The server learns of
    // it at the next connection and must still put it into the result.
    EXPECT_TRUE(_ann->Decide("attack"));
    // SignIn begins a new session, while Reconnect takes up the old one; the late decision has to
    // survive both.
    beginsAnew ? _ann->SignIn() : _ann->Reconnect();
    PvpCombatResultData* const result = _ann->User().ReadOnly().PvpCombatResults.TryGetEvent(0);
    ASSERT_TRUE(result);
    EXPECT_TRUE(result->GetUsersData(_ann->Id).first.IsDecision(PvpDecisionDescription::Enum().Attack));
  }
}

TEST_F(Pvp, WhoeverBeginsAnewIsPaidAtOnceAndTheOtherKeepsTheirTimeAndTheirChoice) {
  for (const bool hasDecided : {false, true}) {
    SCOPED_TRACE(hasDecided);
    StartServer(hasDecided ? "decided" : "undecided");
    Pair();
    // An empty decision leaves Ann undecided.
    ASSERT_TRUE(_ann->Ready() && _bob->Ready() && _ann->Decide(hasDecided ? "attack" : ""));
    Pass(5'000);
    _ann->Leave();
    _ann->SignIn();
    // She is settled against Bob as he stands now, undecided. So her attack wins, and without one
    // it is a deal.
    EXPECT_EQ(Pay(*_ann), hasDecided ? "pvp_win_action" : "pvp_deal_action");
    EXPECT_TRUE(_ann->Make("dice_roll"));
    // 25 of his 30 seconds are gone, and her leaving must not have shortened them.
    Pass(20'000);
    EXPECT_EQ(_bob->ShownStage(), Stage::MakingDecision);
    ASSERT_TRUE(_bob->Decide("attack"));
    Pass(3'000);
    // Bob is judged by what Ann had chosen, not by what she was paid. His attack meets hers and
    // both fall, so she has won and he has lost the same encounter. If she chose nothing, he wins
    // although she got a deal.
    EXPECT_EQ(Pay(*_bob), hasDecided ? "pvp_lose_action" : "pvp_win_action");
  }
}

TEST_F(Pvp, APartnerWhoDoesNotComeIsPlayedAndOnlyProperWordsAreRelayed) {
  StartServer("server");
  Pair();
  std::vector<std::string> heard;
  const Listener lines(_bob->Events.ReceiveEnemyPvpChatMessage.Handler,
                       [&](const std::string& line) { heard.push_back(line); });
  const Listener emotes(_bob->Events.PvpEmote.Handler, [&](int emote) { heard.push_back(std::to_string(emote)); });
  ASSERT_TRUE(_ann->Ready());
  _ann->Send(SendPvpChatMessageRequest("too early"));
  // Bob never says that he is ready. After 10 seconds the decision begins without him, and the
  // server plays his part.
  Pass(10'000);
  ASSERT_EQ(_ann->ShownStage(), Stage::MakingDecision);
  for (const int emote : {3, 7, 6, 5}) _ann->Send(PvpEmoteRequest(emote));
  for (const char* line : {" \n", "\x1b[2J", " hi \n shit"}) _ann->Send(SendPvpChatMessageRequest(line));
  for (int i = 0; i < 20; ++i) _ann->Send(SendPvpChatMessageRequest("flood"));
  EXPECT_THAT(heard, testing::ElementsAre("6", "hi ****", "flood", "flood", "flood", "flood", "flood"));
  ASSERT_TRUE(_ann->Decide("attack"));
  Pass(13'250);
  // Both have lost, so the server chose to attack for Bob.
  EXPECT_EQ(Pay(*_ann), "pvp_lose_action");
  EXPECT_EQ(Pay(*_bob), "pvp_lose_action");
}

TEST_F(Pvp, TheFirstEncounterComesWithTheOpeningAndOthersFollowAlongTheRoad) {
  StartServer("server");
  // Set on both sides, since the client and the server each keep a state and the two have to
  // agree.
  for (IUser* user : {&_ann->User(), &_ann->AtServer().State()}) user->GetCounter("pvp_first_met").SetAmount(0);
  Zendrik::LocalGame::RandomMoves moves(3);
  std::vector<std::string> kinds;
  const auto rolls = [&] { return _ann->User().GetCounter("rolls_made").Amount(); };
  while (rolls() < 60) {
    // Null when there is no move to make. Then either an encounter awaits, or time has to pass.
    if (const ActionDescription* action = moves.Choose(_ann->User())) {
      ASSERT_TRUE(_ann->Make(action->Id()));
      continue;
    }
    const PvpData& pvp = _ann->User().PvpData();
    if (pvp.PvpAwaiting.Value() < 0) {
      // An eighth of a day goes by, and the action "empty" lets both states catch up with the
      // clock.
      _now.Set(_services->Room.Now() + DayMs / 8);
      ASSERT_TRUE(_ann->Make("empty"));
      continue;
    }
    EXPECT_FALSE(pvp.ReplaceTileToPvp.Value());
    kinds.push_back(pvp.BotCombatId.Value() ? pvp.BotCombatId.Value()->Id() : "");
    ASSERT_TRUE(_ann->Ready() && _ann->Decide("attack"));
    Pass(13'250);
    // Collecting the result ends the encounter, so that the moves can go on.
    ASSERT_TRUE(_ann->Make("pvp"));
  }
  // Between 3 and 6 encounters in 60 rolls. The opening one must be the first and never come
  // again.
  ASSERT_THAT(kinds, testing::SizeIs(testing::AllOf(testing::Ge(3), testing::Le(6))));
  EXPECT_EQ(kinds[0], "first");
  EXPECT_EQ(std::ranges::count(kinds, "first"), 1);
}

TEST_F(Pvp, AServerThatEndsAtAnyStageSettlesOnceAtTheNextSignIn) {
  for (const Stage stage :
       {Stage::SearchOpponent, Stage::WaitForPlayerReady, Stage::MakingDecision, Stage::MakingDecisionSpeedUp}) {
    const std::string name = std::to_string(static_cast<int>(stage));
    SCOPED_TRACE(name);
    StartServer(name);
    if (stage == Stage::SearchOpponent) {
      // Bob's presence is what keeps Ann searching.
      _bob.emplace(*_services, "bob");  // a made-up player steps in at once for whoever is alone
      ASSERT_TRUE(_ann->RollToPvp());
    } else {
      Pair();
    }
    // The comparisons rely on the order of the stages: from MakingDecision on, Ann has attacked.
    if (stage >= Stage::MakingDecision) ASSERT_TRUE(_ann->Ready() && _bob->Ready() && _ann->Decide("attack"));
    if (stage == Stage::MakingDecisionSpeedUp) ASSERT_TRUE(_bob->Decide("greet"));
    ASSERT_EQ(_ann->ShownStage(), stage);

    // The first restart settles the encounter, and the second must find it settled. If it were
    // done again, the index below would be 2.
    StartServer(name);
    StartServer(name);
    EXPECT_EQ(_ann->User().ReadOnly().PvpCombatResults.ServerIndex.Value(), 1);
    // Before she could decide, any single mail about an encounter will do; "unpaid", "nothing" and
    // "several" all fail.
    EXPECT_THAT(Pay(*_ann), testing::StartsWith(stage >= Stage::MakingDecision ? "pvp_win" : "pvp_"));
    EXPECT_TRUE(_ann->Make("dice_roll"));
    if (stage == Stage::SearchOpponent) continue;
    // Bob signs in again just here, so his side was settled without him.
    EXPECT_EQ(Pay(_bob.emplace(*_services, "bob")),
              stage >= Stage::MakingDecision ? "pvp_lose_action" : "pvp_deal_action");
  }

  StartServer("first");
  ASSERT_TRUE(_ann->RollToPvp("first") && _ann->Ready() && _ann->Decide("attack"));
  StartServer("first");
  // The opening encounter isn't settled by a restart. It starts over from the search, and there is
  // nothing to collect.
  EXPECT_EQ(_ann->ShownStage(), Stage::SearchOpponent);
  EXPECT_EQ(Pay(*_ann), "unpaid");
}

TEST_F(Pvp, AMadeUpPlayerWearsTheSameWhomeverTheyMeetAndTheStrongerOnesWearMore) {
  StartServer("Clothes");
  UserClientData& user = _ann->User();
  // Gives the grade interval of every item that the person wears, as described to this player.
  const auto clothesOf = [&](std::size_t person) {
    PvpUserInfo info;
    DescribeMadeUpPlayer(MadeUpPlayers()[person], user.Metadata().PvpOpponents.Get("even"), user, info);
    std::vector<int> worn;
    for (const PvpEquipmentData& item : info.Equipments) worn.push_back(item.GradeIntervalIndex.Value());
    return worn;
  };
  const auto someMadeUpPlayers = [&] { return std::vector{clothesOf(0), clothesOf(18), clothesOf(30), clothesOf(47)}; };
  const std::vector<std::vector<int>> before = someMadeUpPlayers();
  // Changes the grades of the player's own items, which must not show in what the others wear.
  for (const auto& [item, owned] : user.Equipment()) owned.GradeIndex.SetValue(11);
  EXPECT_EQ(someMadeUpPlayers(), before);
  std::vector<int> sums;
  for (const std::vector<int>& worn : before) sums.push_back(std::accumulate(worn.begin(), worn.end(), 0));
  // The sums over all items, for people further and further down the list. The bounds leave room
  // for changes in the balance, while the order is checked strictly.
  EXPECT_THAT(sums, testing::ElementsAre(testing::Le(2), testing::Le(8), testing::Le(15), testing::Ge(18)));
  EXPECT_TRUE(std::ranges::is_sorted(sums));
}

// Those whom a player may meet in a place, with what they have bought.
struct Meetings {
  // Changes the user for good: what is bought here is still owned when the next Meetings is made
  // for the same user.
  Meetings(IUser& user, const char* path, int stage, const std::string& bought) {
    const std::regex pattern(bought);
    user.GetCounter("supply").SetAmount(10'000'000);
    // Goes through the actions until a whole round buys nothing, as one purchase can open the way
    // to another. The pattern has to match a whole id, so an empty one buys nothing.
    for (bool goesOn = true; std::exchange(goesOn, false);) {
      for (const ActionDescription& action : user.Metadata().Actions)
        goesOn |= std::regex_match(action.Id(), pattern) && action.Make(user).IsRight();
    }
    user.CurrentPath().SetPath(user.Metadata().Paths.Get(path));
    user.GetCurrentPath().Stage.SetValue(stage);
    // Keeps the count of bosses in step with the place: index 2 and stage 2 give 5.
    user.GetCounter("bosses_defeated").SetAmount(2 * user.CurrentPath().Path().Index() + stage - 1);
    // The same seed each time, so two Meetings differ by the player and the place and not by luck.
    std::mt19937_64 luck(7);
    for (int meeting = 0; meeting < 1000; ++meeting) {
      const std::int64_t power = ChooseOpponent(user, luck).Power->GetLong(user);
      const MadeUpPlayer& person = *FindMadeUpPlayerUpTo(power, luck, [](const MadeUpPlayer&) { return true; });
      Met.push_back(static_cast<double>(person.Power) / static_cast<double>(PowerOf(user)));
    }
  }
  // The lower bound is left out and the upper one belongs to the range, so neighbouring ranges
  // share nobody. The percentage is rounded down: 9 of 1000 give 0.
  std::int64_t Percent(double least, double most) const {
    return 100 * std::ranges::count_if(Met, [&](double power) { return least < power && power <= most; }) /
           std::ssize(Met);
  }
  double Sum() const { return std::accumulate(Met.begin(), Met.end(), 0.0); }

  std::vector<double> Met;  // their power, by the player's
};

// The choice is none where attacking always wins.
TEST_F(Pvp, AsManyMadeUpPlayersAreStrongerAsWeakerAndBetterGearCounts) {
  StartServer("Rivals");
  UserClientData& user = _ann->User();
  // What players have there. The last one is far ahead of the road.
  struct {
    const char* Path;
    int Stage;
    // Better is null where there is nothing to compare.
    const char *Bought, *Better;
  } const places[] = {
      {"stage_1", 2, "upgrade_[a-z]+_[0-2]|base_1_1_.*", nullptr},
      {"stage_3", 2, "(base_1|weapon_nailgun)_.*|upgrade_[a-z]+_[3-8]",
       "upgrade_[a-z]+_(9|1[01])|go_to_base_2|base_2_1_.*"},
      {"stage_4", 5, "weapon_.*|base_2_.*|go_to_base_3|base_3_1_.*", "base_3_.*|upgrade_[a-z]+_1[2-4]"},
      {"stage_4", 26, "", nullptr},
      {"stage_2", 2, "", nullptr},
  };
  for (const auto& [path, stage, bought, better] : places) {
    // The places build on each other, since the purchases stay, those of Better included.
    const Meetings met(user, path, stage, bought);
    SCOPED_TRACE(fmt::format("{}.{} with {}", path, stage, PowerOf(user)));
    EXPECT_THAT(met.Percent(0, 0.95), testing::AllOf(testing::Ge(30), testing::Le(60)));
    EXPECT_THAT(met.Percent(1, 1.35), testing::AllOf(testing::Ge(30), testing::Le(60)));
    EXPECT_EQ(met.Percent(1.35, 99), 0);
    // Better gear raises the player's power, by which the others' is divided. The sum over as many
    // meetings must fall by at least a twentieth, or the opponents would simply grow along.
    if (better) EXPECT_LE(Meetings(user, path, stage, better).Sum(), met.Sum() * 0.95);
  }
  // After ten defeats in a row nobody stronger may come.
  for (int lost = 0; lost < 10; ++lost) user.PvpData().PvpResults.Add().SetValue(false);
  EXPECT_EQ(Meetings(user, "stage_4", 5, "").Percent(1, 99), 0) << "for whoever has often lost";
}

TEST_F(Pvp, TheShownPowerTellsWhoWinsAFairDuel) {
  StartServer("Power");
  UserClientData& user = _ann->User();
  for (const char* bought : {"", "upgrade_[a-z]+_[0-6]|base_1_.*", "upgrade_.*|go_to_base_.|(base|weapon)_.*"}) {
    Meetings(user, "stage_1", 1, bought);
    // Never 1, so exactly one side has to fall. The closest duels are 3 percent apart.
    for (const double lead : {0.7, 0.9, 0.97, 1.03, 1.1, 1.3}) {
      SCOPED_TRACE(fmt::format("{} against {}", PowerOf(user), lead));
      MadeUpPlayer person = MadeUpPlayers()[0];
      // A copy of a made-up player gets the wanted power: 1000 and a lead of 0.97 give 970.
      person.Power = std::llround(static_cast<double>(PowerOf(user)) * lead);
      PvpCombatResultData duel;
      DescribePlayer(user, duel.FirstUserData.UserInfo);
      DescribeMadeUpPlayer(person, user.Metadata().PvpOpponents.Get("even"), user, duel.SecondUserData.UserInfo);
      // The player fights with what they really own, while the opponent's values are derived from
      // the power set above. This checks that both ways of reckoning agree.
      duel.FirstUserData.CharacterData.SetPveData(user);
      ArmMadeUpPlayer(person, user, duel.SecondUserData.CharacterData);
      // Both attack, so that the fight decides and not the choice.
      for (UserPvpResultData* side : {&duel.FirstUserData, &duel.SecondUserData})
        side->Decision.SetValue(&PvpDecisionDescription::Enum().Attack);
      RandomData luck("luck");
      const std::optional<CombatResult> result = PvpCombatProcessor::Fight(user, duel, luck);
      EXPECT_EQ(result->AllyCharacterResults[0].IsDied(), lead > 1);
      EXPECT_EQ(result->EnemyCharacterResults[0].IsDied(), lead < 1);
    }
  }
}

}  // namespace
}  // namespace LocalServer
