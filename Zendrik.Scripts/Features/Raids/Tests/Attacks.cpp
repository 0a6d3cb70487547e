// Raids and heists in the whole game, against made-up players and against another player.
#include "LocalServer/Attacks/Attacks.h"

#include <fmt/format.h>

#include <ranges>
#include <set>

#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "LocalServer/Companion.h"
#include "LocalServer/Friends/Friendships.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Heists/HeistReward.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Messages/RaidMessages.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Raids/RevengePlayersSharedData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/ServerEventsData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"
#include "Zendrik.Scripts/Features/Board/Camera/CameraSway.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/ZombiePowerWidget.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Heists/HeistScreen.h"
#include "Zendrik.Scripts/Features/Raids/SufferedAttacks.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Bot/Referee.h"
#include "Zendrik.Scripts/Play/Tests/Installation.h"
#include "Zendrik.Scripts/Play/Tests/SharedServer.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

using LocalServer::Companion;
using namespace Shared;

// The game under test has two states: User() is the client's and ServerUser() the server's. A test
// that changes one by hand has to change the other in the same way, or make the change at the
// server while the game is closed. Otherwise the two differ, and comparisons such as the referee's
// fail.
class Attacks : public Installation {
 public:
  // A test that needs other parts of the game sets StartAt again before it calls Start.
  Attacks() { StartAt = "board+base+raids+heists+attacks"; }

  static std::int64_t Of(IUser& user, std::string_view counter) { return user.GetCounter(counter).Amount(); }
  static int Mails(IUser& user, const MailBuilder& kind) { return user.ReadOnly().Mailbox.Mails[kind].Count(); }
  // Fits what a raid adds to "supply". A success pays 300, 400 or 600. A raid that runs into a
  // mine isn't worthless: it still pays 100.
  static testing::Matcher<std::int64_t> IsLoot(bool success) {
    if (success) return testing::AnyOf(300, 400, 600);
    return testing::Eq(100);
  }
  // Gives the player the five buildings base_1_1_0 to base_1_1_4. Victims need this, because the
  // server doesn't report a successful raid to somebody who has built nothing.
  static void BuildFirstStage(IUser& user) {
    for (int card = 0; card < 5; ++card) user.GetBuilding(fmt::format("base_1_1_{}", card)).GradeIndex.SetValue(3);
  }
  // The usual heist of the tests is a "big" one, which pays 400.
  static void MakeHeistDue(IUser& user) { MakeHeistOfKindDue(user, "big", 2); }
  // The kind and the number have to belong together: the tests use 1 for "small", 2 for "big" and
  // 4 for "mega". The counters are set, not added to, so one heist is due whatever they held
  // before.
  static void MakeHeistOfKindDue(IUser& user, const std::string& kind, int number) {
    HeistReward heist;
    heist.HeistId = kind;
    heist.Award(user);
    user.GetCounter("heist_kind").SetAmount(number);
    user.GetCounter("heist_availability_points").SetAmount(1);
  }
  // Changes the companion's state at the server and stores it. The companion then signs in again,
  // so that its own copy of the state has the new amount, too.
  static void Set(Companion& player, std::string_view counter, std::int64_t amount) {
    player.AtServer().State().GetCounter(counter).SetAmount(amount);
    player.AtServer().Store();
    player.SignIn();
  }

  // The first attacker is the second child of the list, and the button to press is the last child
  // of that entry. Both at and value throw if the list has no attacker or the button can't be
  // pressed. Static, because the test with several processes calls it without a fixture.
  static void PickFirstAttacker(Engine::Player& player) {
    player.ClickAt(player.PlaceToPress(*player.Wait("RevengeItems").Children().at(1)->Children().back()).value());
  }

  // Adds the same amount on both sides, after the server has dealt with what the client has sent.
  // Thus the states are equal before and after.
  void Give(std::string_view counter, std::int64_t amount) {
    WaitForServer();
    ServerUser().GetCounter(counter).Add(amount);
    User().GetCounter(counter).Add(amount);
  }
  // The change reaches the server's state alone. The client needs no change of its own, because it
  // gets this state when it starts again.
  void WhileClosed(const std::function<void(IUser&)>& change) {
    WaitForServer();
    Quit();
    change(ServerUser());
    Start();
  }
  // Waits until a chest can be picked, and picks the one with the lowest number.
  void PickChest() {
    std::optional<int> chest;
    Player.WaitUntil(
        [&] {
          // Stops at the first sight that is shown. If Aim1 and Aim3 are there, `chest` becomes 1,
          // and later rounds leave it alone.
          for (int i = 0; i < 4 && !chest; ++i) {
            if (Player.Shown(fmt::format("Aim{}", i))) chest = i;
          }
          return chest.has_value();
        },
        "a chest");
    Player.Frames(10);
    // The sights count from 0, but the references by which other code finds them count from 1:
    // Aim0 is registered as PathUI/widget_1.
    EXPECT_TRUE(UIElementReferencesProvider::TryGetUiReferenceById(fmt::format("PathUI/widget_{}", *chest + 1)));
    Player.Click(fmt::format("Aim{}", *chest));
  }
  // Opens the cells from `from` up to, but not including, `to`. So OpenCells(0, last) leaves the
  // heist one click short of its end, and the test can prepare something before it clicks on the
  // last cell.
  void OpenCells(int from, std::int64_t to) {
    Player.Run("wait Vault\nframes 10");
    for (int cell = from; cell < to; ++cell) Player.Click(fmt::format("Vault/Cell{}", cell));
  }
  // When it has stored what the condition waits for, and has not answered.
  void KillServerAfter(const std::function<void()>& step, const std::function<bool()>& isStored) {
    WaitForServer();
    // An hour is far longer than the test runs, so the answer can't reach the client before the
    // server is replaced.
    Play.Services.Game.AnswerAfter = std::chrono::hours(1);
    step();
    Player.WaitUntil(isStored, "the server");
    // The client must still be waiting for an answer. Otherwise the kill would come too late, and
    // the test would prove nothing.
    ASSERT_GT(Get<CommandManagerModel>().Count(), 0);
    ReplaceServer();
  }
  // The referee compares the states.
  void RollOnce() {
    Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(1);
    // An attack uses the camera in other surroundings. Back on the board, the background must
    // match the fog again, and the sway must not be locked.
    EXPECT_EQ(Engine::Camera::Main()->Background, Engine::RenderSettings::Current().FogColor);
    EXPECT_FALSE(Get<PathSceneProvider>().Root()->CameraSwayMono->LockFlag.Value());
  }
};

// Eight raids pass through four moments twice. At each moment the game is killed and started
// again, and then the loot must have been paid exactly once, whether the client, the server, both
// or neither had paid before the kill.
TEST_F(Attacks, ARaidIsPaidOnceThoughTheGameIsKilledAfterTheTapAndAfterThePayment) {
  Start();
  const auto isPaid = [&] { return Of(User(), "raid_availability_points") == 0; };
  // The order counts, because the checks in the loop use the index: from 1 on, the client has
  // paid, and from 2 on, the server has, too.
  const std::pair<std::string, std::function<void()>> moments[] = {
      {"judged", [] {}},
      {"paid, which the server has not heard of",
       [&] {
         // Swallows all datagrams, so the client pays, but the server never learns of it. After
         // the kill, the client's payment is lost and has to be made once more.
         Framework::DatagramInterceptor = [](const Framework::Datagram&) {};
         Player.WaitUntil(isPaid, "the payment");
       }},
      {"paid", [&] { Player.WaitUntil(isPaid, "the payment"), WaitForServer(); }},
      {"shown", [&] { Player.Run("wait Collect\nframes 30"), WaitForServer(); }},
  };
  std::set<bool> outcomes;
  for (int raid = 0; raid < 8; ++raid) {
    const auto& [name, reachMoment] = moments[raid % 4];
    SCOPED_TRACE(fmt::format("{} {}", raid, name));
    Give("raid_availability_points", 1);
    // Left means a refusal: the dice can't be rolled while a raid is due.
    EXPECT_TRUE(User().Metadata().Actions.Get("dice_roll").Check(User()).IsLeft());
    const std::int64_t supply = Of(User(), "supply");
    PickChest();
    WaitForServer();
    // The server decides whether the raid succeeds as soon as the chest is picked, before anything
    // is paid. The restart mustn't change this verdict, so it is read here and compared with the
    // loot at the end.
    const bool success = ServerUser().ReadOnly().Raid.Result.Value().value();
    outcomes.insert(success);
    reachMoment();
    EXPECT_EQ(isPaid(), raid % 4 > 0);
    // For example, raid 5 has the index 1: the client has paid, and the supply at the server is
    // still the same. Raid 6 has the index 2, and the server's supply has changed.
    EXPECT_EQ(Of(ServerUser(), "supply") == supply, raid % 4 < 2);

    Kill();
    Start();
    Player.Frames(30);
    // The restarted game settles the raid without showing the reward.
    EXPECT_FALSE(Player.Shown("RewardScreen"));
    WaitForServer();
    EXPECT_THAT(Of(ServerUser(), "supply") - supply, IsLoot(success));
    EXPECT_EQ(Of(User(), "raid_availability_points"), 0);
    // The verdict is deleted with the payment, so the next raid gets one of its own.
    EXPECT_EQ(ServerUser().ReadOnly().Raid.Result.Value(), std::nullopt);
  }
  // Eight raids have to include both a success and a failure. Otherwise one branch of IsLoot would
  // go untested.
  EXPECT_EQ(outcomes.size(), 2u);
  RollOnce();
}

// A companion raids the player while their game is closed. The player then finds the notice, the
// damage and the attacker in the list for revenge, raids her in turn, and runs into the mine that
// she was given at the start.
TEST_F(Attacks, TheVictimOfAnotherPlayerTakesRevengeAndRunsIntoTheirMine) {
  Start();
  // Without buildings, the player wouldn't be told of the raid.
  WhileClosed(BuildFirstStage);
  const std::int64_t id = User().PublicId().Value();
  Quit();

  Companion ann(Play.Services, "ann");
  const RaidDescription& rules = ann.Metadata().Raids.Get("default");
  const RaidChestDescription& chest = RaidChestDescription::Enum().Second;
  EXPECT_TRUE(ann.Send(RaidDataRequest(ann.Metadata(), rules, 0)).IsLeft()) << "no raid is due";
  EXPECT_TRUE(ann.Send(OutgoingRaidRequest(chest)).IsLeft());
  Set(ann, "raid_availability_points", 1);
  Set(ann, "mine", 1);
  EXPECT_TRUE(ann.Send(RaidDataRequest(ann.Metadata(), rules, id)).IsLeft()) << "a stranger";
  // With the number 0, the server chooses the opponent itself. Ann may not ask for the player by
  // number, since they are strangers, so she asks again until the choice falls on them. The limit
  // ends the test if that never happens.
  for (int tries = 0; ann.User().ReadOnly().Raid.UserInfo.PublicId.Value() != id; ++tries) {
    ASSERT_LT(tries, 30);
    ASSERT_TRUE(ann.Send(RaidDataRequest(ann.Metadata(), rules, 0)).IsRight());
  }
  EXPECT_TRUE(ann.Send(OutgoingRaidRequest(chest)).IsRight());
  // The server accepts this second pick, but the first one counts: below, there is one report, and
  // the damage is in the chest `Second`.
  EXPECT_TRUE(ann.Send(OutgoingRaidRequest(RaidChestDescription::Enum().First)).IsRight());
  EXPECT_TRUE(ann.Send(RaidDataRequest(ann.Metadata(), rules, 0)).IsLeft()) << "the last is not paid";
  // The payment works once. After it no raid is due, and the second attempt fails.
  EXPECT_TRUE(ann.Make("raid"));
  EXPECT_FALSE(ann.Make("raid"));
  EXPECT_EQ(ServerUser().ReadOnly().RaidedEvents.ServerIndex.Value(), 1);

  Start();
  // `Harm` is shown only for a successful attack, so this also checks the outcome in the notice.
  Player.Wait("RaidHeistWidget/Harm");
  EXPECT_EQ(Player.TextOf("RaidHeistWidget/Nickname"), ann.User().Name().Value());
  WaitForServer();
  EXPECT_TRUE(User().RaidChestsDamage().Chests[chest].IsDamaged());
  EXPECT_EQ(Mails(User(), MailBuilder::Enum().SuccessRaid), 1);
  ASSERT_EQ(User().ReadOnly().RevengePlayers.Count(), 1);

  Give("raid_availability_points", 1);
  const std::int64_t supply = Of(User(), "supply");
  // The player has been given some opponent already, and changes to Ann through the list of those
  // who have raided them.
  Player.Run("wait SwitchOpponent\nframes 10\nclick SwitchOpponent\nframes 10");
  EXPECT_THAT(Player.TextOf("RaidedAgo"), testing::MatchesRegex("attacked you [0-9]+s ago"));
  PickFirstAttacker(Player);
  Player.WaitUntil([&] { return User().ReadOnly().Raid.UserInfo.PublicId.Value() == ann.Id; }, "her base");
  PickChest();
  EXPECT_TRUE(Player.Shown("Target/Revenge"));
  Player.Run("wait Blast\nwait Collect\nframes 30\nclick Collect\nwait DiceButton");
  WaitForServer();
  // The mine makes the raid fail, which pays 100.
  EXPECT_EQ(Of(User(), "supply"), supply + 100);
  // Even a failed revenge uses up the entry in the list.
  EXPECT_EQ(User().ReadOnly().RevengePlayers.Count(), 0);
  // The mine is still in Ann's state until she carries out "raided" herself. This action takes it
  // away and writes her the mail.
  EXPECT_TRUE(ann.Make("raided"));
  EXPECT_EQ(Of(ann.User(), "mine"), 0);
  EXPECT_EQ(Mails(ann.User(), MailBuilder::Enum().FailedRaid), 1);
  RollOnce();
}

// Attacks that pile up during an absence are applied one after the other at the next start. Two
// raids and two heists are expected, with a different outcome for each.
TEST_F(Attacks, AfterDaysAwayAMineStopsOneRaidTheNextDoesDamageAndHeistsStopAtZero) {
  Start();
  BuildUpTo(*this, "base_1_2_0");
  Give("mine", 1);
  Quit();
  Play.Pass(std::chrono::days(5));
  // Launch is enough here: the server adds the attacks at the sign-in, and the game is closed
  // again before the client has applied them all.
  Launch();
  Player.WaitUntil([&] { return ServerUser().ReadOnly().HeistedEvents.ServerIndex.Value() > 0; }, "the sign-in");
  Quit();
  // Less than a heist takes. The first heist gets these 5 and the second finds nothing, which
  // explains the two kinds of mail below. The supply has to stop at 0 and not become negative.
  ServerUser().GetCounter("supply").SetAmount(5);  // spent since

  Start();
  Player.WaitUntil([&] { return Of(User(), "raided_applied_count") + Of(User(), "heisted_applied_count") == 4; },
                   "all");
  WaitForServer();
  Player.Frames(40);
  const MailBuilders& kinds = MailBuilder::Enum();
  for (const auto* kind : {&kinds.FailedRaid, &kinds.SuccessRaid, &kinds.Heist, &kinds.HeistWithoutLoss}) {
    EXPECT_EQ(Mails(User(), *kind), 1) << kind->Id();
  }
  // The mail bears a time more than nine hours back, although the raid has been applied just now.
  // So its time isn't that of the action.
  EXPECT_LT(User().ReadOnly().Mailbox.Mails[kinds.FailedRaid][0].Ts.Value(), Play.Clock().Get() - 9 * 3'600'000);
  EXPECT_EQ(Of(User(), "mine"), 0);
  EXPECT_EQ(Of(User(), "supply"), 0);
  // Reports are removed once they have been applied, so none can take effect twice.
  EXPECT_EQ(User().ReadOnly().RaidedEvents.Events.Count() + User().ReadOnly().HeistedEvents.Events.Count(), 0);
  // Client and server have each worked out the damage and the losses, and have to agree on them.
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
  Player.Run("click ShelterButton\nwait DamagedBuilderBackground");
}

// HeistedActionAfterDelayController must hold back while the server's count is ahead of the
// reports, and go on as soon as the report arrives.
TEST_F(Attacks, AHeistThatIsCountedWaitsForItsReport) {
  Start();
  WhileClosed([](IUser& user) { user.ReadOnly().HeistedEvents.ServerIndex.SetValue(1); });
  // Long enough for the action to have run if nothing held it back.
  Player.Frames(150);
  EXPECT_EQ(Of(User(), "heisted_applied_count"), 0);

  // Reports are looked up by the number of heists applied so far. That is 0 here, so the missing
  // report needs the key 0.
  HeistedEventData& report = ServerUser().ReadOnly().HeistedEvents.Events.Add(0);
  report.Attacker.Name.SetValue("Ann");
  Play.Services.Room.PlayerOf("player1").Store();
  Player.Wait("RaidHeistWidget");
  EXPECT_EQ(Of(User(), "heisted_applied_count"), 1);
}

// The same for raids, except that the report is there and lacks its chest.
// RaidedActionAfterDelayController must wait for the chest, because the action needs to know which
// one to damage.
TEST_F(Attacks, ARaidWaitsUntilItsReportNamesTheChest) {
  Start();
  WhileClosed([](IUser& user) {
    user.ReadOnly().RaidedEvents.ServerIndex.SetValue(1);
    user.ReadOnly().RaidedEvents.Events.Add(0).Attacker.Name.SetValue("Ann");
  });
  Player.Frames(150);
  EXPECT_EQ(Of(User(), "raided_applied_count"), 0);

  ServerUser().ReadOnly().RaidedEvents.Events[0].Chest.SetValue(RaidChestDescription::Enum().TryFromIndex(0));
  Play.Services.Room.PlayerOf("player1").Store();
  Player.Wait("RaidHeistWidget");
  EXPECT_EQ(Of(User(), "raided_applied_count"), 1);
}

// Follows a heist through a restart in the middle, the payment at the last click and the choice of
// the next target. A bot then plays a second heist to its end.
TEST_F(Attacks, AHeistGoesOnAfterARestartAndIsPaidOnceAtTheMatch) {
  Start();
  WaitForServer();
  EXPECT_NE(User().ReadOnly().HeistUser.UserInfoData.Name.Value().value_or(""), "") << "the next target";
  WhileClosed(MakeHeistDue);
  // Read after the restart in WhileClosed, since the client knows of the heist only from then on.
  const std::int64_t supply = Of(User(), "supply"), clicks = User().HeistData().Clicks.Value();
  Player.Run("wait Vault\nframes 10");
  const Engine::Object& thief = Player.Wait("Thief");
  // Rotation times (0, 0, 1) is the direction in which the thief looks. The point one unit ahead
  // of them has to be at the safe, so they stand right before it and face it.
  EXPECT_LT(Distance(thief.Position() + thief.Rotation() * Vector3{0, 0, 1}, Player.Wait("Safe").Position()), 0.2);
  EXPECT_LT(Distance(Engine::Camera::Main()->Owner().Position(), thief.Position()), 15);
  Player.Run("click Vault/Cell0\nclick Vault/Cell1");
  EXPECT_FALSE(Player.Shown("Result/Collect"));

  Restart();
  Player.Run("wait Vault\nframes 10");
  // Cells 0 and 1 are still open after the restart, and count. With five clicks in all, cells 2, 3
  // and 4 remain. The supply must not change before the last of them.
  for (int cell = 2; cell < clicks; ++cell) {
    EXPECT_EQ(Of(User(), "supply"), supply);
    Player.Click(fmt::format("Vault/Cell{}", cell));
  }
  EXPECT_EQ(Get<HeistScreenPresenter>().State(), HeistScreenPresenter::StateType::HeistDone);
  EXPECT_EQ(Of(User(), "supply"), supply + 400);

  // A mark in the server's state. When the name is another one afterwards, the server has chosen a
  // new target.
  ServerUser().ReadOnly().HeistUser.UserInfoData.Name.SetValue("the last one");
  Player.Run("click Result/Collect\nwait DiceButton");
  WaitForServer();
  EXPECT_NE(User().ReadOnly().HeistUser.UserInfoData.Name.Value(), "the last one");

  // The server has the loot and no longer has a heist, so another one can be made due.
  WhileClosed([&](IUser& user) {
    EXPECT_EQ(Of(user, "supply"), supply + 400);
    EXPECT_EQ(user.HeistData().Description.Value(), nullptr);
    MakeHeistDue(user);
  });
  // The bot has to find its own way through the second heist. Together, both have paid 400 + 400.
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).PlayUntil([&] { return Of(User(), "heists_ended") == 2; });
  EXPECT_EQ(Of(User(), "supply"), supply + 800);
}

// Each heist is killed twice: first when the client has paid but the server hasn't heard of it,
// and then at some time after the match. The three kinds differ in the loot and in how many frames
// pass before the second kill.
TEST_F(Attacks, AHeistIsPaidOnceThoughTheGameIsKilledAtTheMatchAndAfterIt) {
  Start();
  const struct {
    std::string Kind;
    int Number, Loot, FramesToTheKill;
  } heists[] = {{"big", 2, 400, 0}, {"mega", 4, 2000, 30}, {"small", 1, 200, 200}};
  for (const auto& heist : heists) {
    SCOPED_TRACE(heist.Kind);
    ChangeClientAndServer([&](IUser& user) { MakeHeistOfKindDue(user, heist.Kind, heist.Number); });
    const std::int64_t supply = Of(User(), "supply"), last = User().HeistData().Clicks.Value() - 1;
    OpenCells(0, last);
    WaitForServer();
    // From here on, nothing reaches the server. The last click ends the heist in the client alone.
    Framework::DatagramInterceptor = [](const Framework::Datagram&) {};
    Player.Click(fmt::format("Vault/Cell{}", last));
    EXPECT_EQ(Of(User(), "supply"), supply + heist.Loot);
    Kill();
    EXPECT_EQ(Of(ServerUser(), "supply"), supply) << "the server has not heard of it";

    Start();
    // The server still has the heist as due, so it is played again. Its stored cells were deleted
    // at the match, so all have to be clicked anew, including the last.
    OpenCells(0, last + 1);
    WaitForServer();
    Player.Frames(heist.FramesToTheKill);
    Kill();
    Start();
    Player.Frames(30);
    EXPECT_FALSE(Player.Shown("RewardScreen"));
    // The payment that the first kill undid doesn't count, and the second one has been made once.
    EXPECT_EQ(Of(User(), "supply"), supply + heist.Loot);
  }
  RollOnce();
}

// The game is killed after the payment, but before the player has pressed Collect. The server must
// have a new target all the same after the restart, or the player would rob the same vault again.
TEST_F(Attacks, AVaultThatWasEmptiedBeforeAKillIsNotTheNextTarget) {
  Start();
  ChangeClientAndServer(MakeHeistDue);
  OpenCells(0, User().HeistData().Clicks.Value());
  WaitForServer();
  const std::int64_t robbed = User().ReadOnly().HeistUser.UserInfoData.PublicId.Value();
  Kill();
  Start();
  WaitForServer();
  EXPECT_NE(User().ReadOnly().HeistUser.UserInfoData.PublicId.Value(), robbed);
  EXPECT_NE(User().ReadOnly().HeistUser.UserInfoData.Name.Value().value_or(""), "");
}

// The client doesn't know whom the second heist robs, because the answer with the new target was
// lost. It has to wait for this answer instead of showing the old target again.
TEST_F(Attacks, ASecondHeistDuringAnOutageWaitsForThePlayerWhomItRobs) {
  Start();
  ChangeClientAndServer(MakeHeistDue);
  const std::int64_t last = User().HeistData().Clicks.Value() - 1;
  OpenCells(0, last);
  Player.ExpectsErrors = true;  // of the line
  // The server turns each new connection away, so the outage lasts until the test ends it.
  Play.Services.Game.RefuseWith = "already_connected";
  LoseAnswerTo([&] { Player.Click(fmt::format("Vault/Cell{}", last)); });
  Player.Run("click Result/Collect\nwait DiceButton");
  // The second heist is made due on both sides while they can't talk to each other.
  MakeHeistDue(ServerUser());
  MakeHeistDue(User());
  Player.Frames(150);

  Play.Services.Game.RefuseWith.reset();
  Player.Wait("Vault");
  WaitForServer();
  // The screen shows the name with "'s" after it. It has to be the name that the server has
  // chosen.
  EXPECT_THAT(Player.TextOf("HeistScreenViewUIContainer/Target/Name"),
              testing::StartsWith(ServerUser().ReadOnly().HeistUser.UserInfoData.Name.Value().value() + "'s"));
}

// Before the match, the back key must not leave the heist: the last cell can still be clicked
// afterwards. After the match, it does the same as Collect.
TEST_F(Attacks, TheBackKeyCollectsAWonHeistAndLeavesNoOther) {
  Start();
  ChangeClientAndServer(MakeHeistDue);
  const std::int64_t last = User().HeistData().Clicks.Value() - 1;
  OpenCells(0, last);
  Player.Back();
  Player.Frames(40);
  Player.Run(fmt::format("click Vault/Cell{}\nwait Result/Collect", last));
  Player.Back();
  Player.Wait("DiceButton");
}

// The player starts once and quits, so that the server knows them as a possible target. Sixty
// requests in a row must never give the same target twice running, and must reach everybody who
// can be robbed.
TEST_F(Attacks, AnEmptiedVaultIsNotTheNextTarget) {
  Start();
  Quit();
  Companion ann(Play.Services, "ann");
  std::set<std::int64_t> targets;
  for (int heist = 0; heist < 60; ++heist) {
    const std::int64_t last = ann.User().ReadOnly().HeistUser.UserInfoData.PublicId.Value();
    ann.Send(SetHeistUserDataRequest());
    const std::int64_t next = ann.User().ReadOnly().HeistUser.UserInfoData.PublicId.Value();
    ASSERT_NE(next, last) << heist;
    targets.insert(next);
  }
  EXPECT_EQ(targets.size(), 8u) << "seven made-up players, and the other player";
}

// Ann robs the player again and again while they are away. The server lets the first three heists
// hit them, and sends the fourth elsewhere.
TEST_F(Attacks, ARealPlayerIsRobbedThreeTimesInARowAndThenLeftAloneUntilTheyAreBack) {
  Start();
  Quit();
  const std::int64_t id = ServerUser().PublicId().Value();
  Companion ann(Play.Services, "ann");
  // Repeats the request until the server chooses the player. The limit keeps the loop from running
  // forever.
  for (int tries = 0; ann.User().ReadOnly().HeistUser.UserInfoData.PublicId.Value() != id; ++tries) {
    ASSERT_LT(tries, 30);
    ann.Send(SetHeistUserDataRequest());
  }
  for (int heist = 0; heist < 4; ++heist) {
    MakeHeistDue(ann.AtServer().State());
    ann.AtServer().Store();
    ann.SignIn();
    EXPECT_TRUE(ann.Make("heist_big"));
  }
  // No heist is due any more, so the action fails.
  EXPECT_FALSE(ann.Make("heist_big"));
  // Taken before the victim's game has applied the heists. The loss arrives only when the player
  // is back.
  const std::int64_t supply = Of(ServerUser(), "supply");

  Start();
  Player.Wait("RaidHeistWidget/Loot");
  Player.WaitUntil([&] { return Mails(User(), MailBuilder::Enum().Heist) == 3; }, "the mails");
  // The server notices that the player has returned and knows of the three heists.
  Player.WaitUntil([&] { return Of(ServerUser(), "heisted_reset_count") == 3; }, "the reset");
  EXPECT_EQ(ServerUser().ReadOnly().HeistedEvents.ServerIndex.Value(), 3);
  EXPECT_LT(Of(User(), "supply"), supply);
  // Three heists by the same attacker make one entry in the list for revenge, not three.
  EXPECT_EQ(User().ReadOnly().RevengePlayers.Count(), 1);
}

// Plays 100 heists with 3 to 7 clicks. HeistCards has to keep the cards from matching early, yet
// let the winning kind come up for the third time with the last click.
TEST_F(Attacks, TheThirdCardOfTheHeistComesWithTheLastClickAndCellsOfAnotherHeistAreDropped) {
  Start();
  const std::vector<std::string> kinds{"small", "big", "large"};
  for (int round = 0; round < 100; ++round) {
    const int clicks = 3 + round % 5;
    // Leaves an opened cell of a different heist in the preferences. "this" has to drop it, or it
    // would start with one cell too many.
    HeistCards("other", kinds, "big", 7, 12).Open(11);
    for (int cell = 0; cell < clicks; ++cell) {
      // A new object for each click, as after a restart. The cells that were opened before have to
      // come from the preferences.
      HeistCards cards("this", kinds, "big", clicks, 12);
      ASSERT_EQ(std::ssize(cards.OpenedCells()), cell);
      const std::string kind = cards.Open(cell);
      EXPECT_EQ(cards.IsComplete(), cell == clicks - 1);
      // The other kinds may appear twice at most. A third card of theirs would look like a match
      // with the wrong loot.
      EXPECT_LE(std::ranges::count(cards.OpenedCells() | std::views::values, kind), kind == "big" ? 3 : 2);
    }
  }
  EXPECT_FALSE(PlayerPrefsWrapper().HasKey("opened_cells")) << "after the match";
  // A grid of 12 has the cells 0 to 11. In a grid of 9, cell 11 doesn't exist, so it has to be
  // left out.
  HeistCards("this", kinds, "big", 5, 12).Open(11);
  EXPECT_THAT(HeistCards("this", kinds, "big", 5, 9).OpenedCells(), testing::IsEmpty()) << "a smaller grid";
}

// Fixes the format in the preferences: an object whose keys are the cells' numbers and whose
// values are the kinds of the cards. After Open(3), it could be {"3":"big"}.
TEST_F(Attacks, TheCellsOfAHeistAreStoredByTheirNumbersAndReadAlsoWithoutItsId) {
  Start();
  PlayerPrefsWrapper preferences;
  // Builds a new object on each call, which reads the preferences again.
  const auto opened = [] { return HeistCards("this", {"small", "big", "large"}, "big", 5, 12).OpenedCells(); };
  HeistCards("this", {"small", "big", "large"}, "big", 5, 12).Open(3);
  EXPECT_THAT(preferences.GetString("opened_cells"), testing::MatchesRegex(R"(\{"3":"[a-z]+"\})"));
  EXPECT_EQ(opened().size(), 1u);

  // Cells that are stored without the id of their heist still count for the present one.
  preferences.DeleteKey("opened_cells_heist");
  const struct {
    const char* Stored;
    std::map<int, std::string> Opened;
  } texts[] = {{R"({"2":"small"})", {{2, "small"}}}, {R"({"two":"small"})", {}}, {"{", {}}};
  // The second text has a key that isn't a number, and the third isn't complete JSON. Both have to
  // give no cells, without an error that would stop the heist.
  for (const auto& [stored, cells] : texts) {
    preferences.SetString("opened_cells", stored);
    EXPECT_EQ(opened(), cells) << stored;
  }
}

TEST_F(Attacks, AHeistOfAKindWithoutAPanelIsPlayedAllTheSame) {
  // Takes the panel from the kind "big" by giving it to another kind. The heist itself stays, and
  // has to run and pay without it.
  ChangeContent("Raids/Heists.set.json", R"("ItemsType": "big")", R"("ItemsType": "mega")");
  Start();
  const std::int64_t supply = Of(User(), "supply");
  WhileClosed(MakeHeistDue);
  OpenCells(0, User().HeistData().Clicks.Value());
  Player.Wait("Result/Collect");
  EXPECT_THAT(Player.TextOf("Result"), testing::StartsWith("400"));
  EXPECT_EQ(Of(User(), "supply"), supply + 400);
}

// No attack is made due by hand here: the bot has to come upon both through the cards that it
// draws. The fixed seed repeats the bot's choices in each run.
TEST_F(Attacks, CardsLeadTheBotToARaidAndAHeist) {
  StartAt = "board+raids+heists";
  Bot bot(*this, {.Seed = 2, .HasUnevenFrames = true});
  bot.PlayUntil([&] { return bot.EventCounts()["Raid"] > 0 && bot.EventCounts()["Heist"] > 0; });
}

// The line is cut just before the player picks the chest. The raid must still get its verdict and
// its payment, and the automatic dice mustn't roll in the meantime.
TEST_F(Attacks, ARaidOutlastsACutLineAndTheDiceThatRollByThemselvesWaitForIt) {
  Start();
  Get<ClientData>().IsAutoDiceRoll.SetValue(true);
  Give("raid_availability_points", 1);
  const std::int64_t rolls = Of(User(), "rolls_made");
  Player.Wait("SwitchOpponent");
  Play.Services.Game.Cut();
  PickChest();
  Player.WaitUntil([&] { return Of(User(), "raid_availability_points") == 0; }, "the chest");
  EXPECT_EQ(Of(User(), "rolls_made"), rolls);
  Player.Run("gone RaidScreen\nwait DiceButton");
  RollOnce();
}

// Lets the game wait for an answer at three points: when a raid is due, when a chest has been
// picked, and when a heist is due. Each wait ends in three ways: by a cut line, by a short absence
// and by a long one.
TEST_F(Attacks, ASlowServerHoldsNoAttackUpHoweverTheWaitEnds) {
  Start();
  // Carries out the step while answers take an hour, and gives the client 90 frames to notice the
  // wait. The command must still be open then. The delay is taken back so that the server can
  // answer once `end` has broken the wait.
  const auto untilSlow = [this](const std::function<void()>& step) {
    Play.Services.Game.AnswerAfter = std::chrono::hours(1);
    step();
    Player.Frames(90);
    ASSERT_GT(Get<CommandManagerModel>().Count(), 0);
    Play.Services.Game.AnswerAfter = {};
  };
  // Without the focus, time passes that the game doesn't see, and the line is gone when the player
  // returns. After 20 seconds the game goes on; after five minutes it loads again, which the third
  // way waits for.
  const auto lookAway = [this](std::chrono::seconds time) {
    Application->SetFocus(false);
    Play.Pass(time);
    Application->SetFocus(true);
    Play.Services.Game.Cut();
  };
  const std::function<void()> ends[] = {[this] { Play.Services.Game.Cut(); },
                                        [&] { lookAway(std::chrono::seconds(20)); },
                                        [&] {
                                          lookAway(std::chrono::minutes(5));
                                          Player.Wait("LoadingScreen");
                                          WaitUntilPlaying();
                                        }};
  for (const auto& end : ends) {
    // The index of the way in the array, so that a failure tells which one it was.
    SCOPED_TRACE(&end - ends);
    const std::int64_t supply = Of(User(), "supply");
    untilSlow([this] { Give("raid_availability_points", 1); });
    end();
    Player.Wait("SwitchOpponent");
    untilSlow([this] { PickChest(); });
    end();
    RollOnce();
    EXPECT_GT(Of(User(), "supply"), supply);

    WaitForServer();
    untilSlow([this] {
      ChangeClientAndServer([](IUser& user) {
        // Without a name, the client doesn't know whom to rob. The heist then has to wait for the
        // server, and that is the wait which this part needs.
        user.ReadOnly().HeistUser.UserInfoData.Name.SetValue("");
        MakeHeistDue(user);
      });
    });
    end();
    RollOnce();
    EXPECT_EQ(Of(User(), "heist_availability_points"), 0);
  }
}

// The raid is still due after each reload, so it has to begin again from the start. The numbers of
// frames are spread over the way from the board into the base, and lie closest together around 40.
TEST_F(Attacks, ARaidBeginsAnewAfterAReloadAtAnyMomentOfTheWayIn) {
  Start();
  Give("raid_availability_points", 1);
  for (const int frames : {5, 20, 32, 38, 41, 43, 45, 50}) {
    SCOPED_TRACE(frames);
    Player.Frames(frames);
    Get<ILobbyReloadController>().Reload();
    Player.Frames(3);
    WaitUntilPlaying();
  }
  PickChest();
  Player.WaitUntil([&] { return Of(User(), "raid_availability_points") == 0; }, "the chest");
  RollOnce();
}

TEST_F(Attacks, ARaidGoesOnInABaseWithFewerChests) {
  // Takes the last chest out of the scene, so three are left, while the server's rules have four.
  // RaidStage logs this and goes on with the chests that it finds.
  ChangeContent("Base/Scenes/Stage.set.json", R"("#Chest2", "#Chest3"])", R"("#Chest2"])");
  Start();
  const std::int64_t supply = Of(User(), "supply");
  Player.ExpectsErrors = true;
  Give("raid_availability_points", 1);
  PickChest();
  Player.Run("wait Collect\npressing Collect\nuntil DiceButton");
  EXPECT_GT(Of(User(), "supply"), supply);
  EXPECT_THAT(Player.Errors, testing::Contains(testing::HasSubstr("count 4 and chests 3")));
  Player.Errors.clear();
}

// The game remembers an opponent whom the server doesn't know. The refused raid has to be dropped,
// so that the player isn't stuck with a raid that can never begin.
TEST_F(Attacks, ARaidThatTheServerRefusesIsCalledOff) {
  Start();
  PlayerPrefsWrapper().SetLong("Raid_RaidPlayerId", 123456);  // nobody
  Restart();
  const float fieldOfView = Engine::Camera::Main()->FieldOfView;
  Give("raid_availability_points", 1);
  Player.WaitUntil([&] { return Of(User(), "raid_availability_points") == 0; }, "the refusal");
  Player.WaitUntilGone("ScreenFader");
  // The way into the raid may already have changed the camera. Calling the raid off has to restore
  // it.
  EXPECT_EQ(Engine::Camera::Main()->FieldOfView, fieldOfView);
  RollOnce();
}

// The first opponent is still valid when the server refuses the second, so the raid on the first
// has to go on.
TEST_F(Attacks, ARaidGoesOnWhereAnotherOpponentIsRefused) {
  Start();
  Give("raid_availability_points", 1);
  Player.Wait("SwitchOpponent");
  const std::int64_t target = User().ReadOnly().Raid.UserInfo.PublicId.Value();
  // Added in the client alone, so the list offers somebody for whom the server has no base.
  User().ReadOnly().RevengePlayers.Add().UserInfo.PublicId.SetValue(123456);  // nobody
  // The second round shows that the list can be opened and used again after a refusal.
  for (int time = 0; time < 2; ++time) {
    Player.Run("click SwitchOpponent\nframes 10");
    PickFirstAttacker(Player);
    Player.Run("wait ScreenFader\ngone ScreenFader");
  }
  PickChest();
  Player.Run("wait Collect\npressing Collect\nuntil DiceButton");
  EXPECT_EQ(User().ReadOnly().Raid.UserInfo.PublicId.Value(), target);
  RollOnce();
}

// In the middle of the lesson, the player changes to an opponent whose scene can't be loaded. The
// game has to return to the board, where the lesson continues.
TEST_F(Attacks, ALessonGoesOnWhoseNextOpponentCannotBeShown) {
  StartAt = "raid_1";
  ChangeContent("Base/Bases.set.json", "\"HarbourScene\"", "\"LostScene\"");
  Start();
  Player.Run("wait StoryBubble/WaitClick\nframes 30\npoint StoryBubble/WaitClick\nwait Aim0\nwait StoryHand/Finger");
  // True for those whose base has the scene that has just been made impossible to load.
  const auto livesInHarbour = [&](const LocalServer::MadeUpPlayer& person) {
    return LocalServer::BaseOf(Play.Services.Room, person.PublicId).Builder->Id() == "BUILDER_BASE_2";
  };
  ChangeClientAndServer([&](IUser& user) {
    // The result isn't compared with the end of the list, so at least one made-up player must live
    // there.
    std::ranges::find_if(LocalServer::MadeUpPlayers(), livesInHarbour)
        ->WriteUserInfo(user.ReadOnly().RevengePlayers.Add().UserInfo);
  });
  Player.ExpectsErrors = true;
  Player.Run("click SwitchOpponent\nframes 10");
  PickFirstAttacker(Player);
  Player.Run("wait DiceButton\nwait StoryBubble/WaitClick");
  EXPECT_THAT(Player.Errors, testing::Contains(testing::HasSubstr("Lost")));
}

// Replaces the server three times: when it has stored the raid, the verdict and the payment, each
// time before the client has heard of it. The client has to send its command again, and nothing
// may be counted twice.
TEST_F(Attacks, ARaidGoesOnThoughTheServerIsKilledBeforeEachAnswer) {
  Start();
  // Set so that the test can see below whether the raider has the player's chosen look.
  WhileClosed([](IUser& user) { user.Customization().SelectedGender.SetValue(&GenderDescription::Enum().Female); });
  const std::int64_t supply = Of(User(), "supply");
  // A function and not a reference, because each new server has its own state, and a reference to
  // the old one would dangle.
  const auto raid = [&]() -> const RaidData& { return ServerUser().ReadOnly().Raid; };
  KillServerAfter([&] { Give("raid_availability_points", 1); }, [&] { return raid().IsAvailable(); });
  Player.Wait("SwitchOpponent");
  EXPECT_TRUE(Player.Shown("Raider/Female"));
  KillServerAfter([&] { PickChest(); }, [&] { return raid().Result.Value().has_value(); });
  const bool success = raid().Result.Value().value();
  // The client has to know the verdict before it can pay. The next kill is meant for the payment,
  // not for the verdict.
  Player.WaitUntil([&] { return Get<CommandManagerModel>().Count() == 0; }, "the verdict");
  // There is nothing to do in this step: the payment follows the verdict by itself.
  KillServerAfter([] {}, [&] { return !raid().IsAvailable(); });
  Player.Run("pressing Collect\nuntil DiceButton");
  WaitForServer();
  EXPECT_THAT(Of(ServerUser(), "supply") - supply, IsLoot(success));
  RollOnce();
}

// The server is replaced after two cells and once more after the match. With the automatic dice
// on, nobody has to press Collect: a countdown does it.
TEST_F(Attacks, AHeistGoesOnThoughTheServerIsKilledInTheGridAndAtTheMatchAndCollectsItselfWithTheDice) {
  Start();
  WhileClosed(MakeHeistDue);
  const std::int64_t supply = Of(User(), "supply"), clicks = User().HeistData().Clicks.Value();
  OpenCells(0, 2);
  ReplaceServer();
  User().Metadata().Actions.Get("empty").Make(User());  // by which the client notices
  Get<ClientData>().IsAutoDiceRoll.SetValue(true);
  KillServerAfter([&] { OpenCells(2, clicks); }, [&] { return Of(ServerUser(), "heists_ended") == 1; });
  Player.Run("wait Result/Countdown\ngone Vault");
  // Switched off before the states are compared, so that no roll gets in between.
  Get<ClientData>().IsAutoDiceRoll.SetValue(false);
  WaitForServer();
  EXPECT_EQ(Of(ServerUser(), "supply"), supply + 400);
  RollOnce();
}

// A heist that is due at the start comes before any offer. The offers must appear afterwards,
// whether the heist was played or couldn't begin.
TEST_F(Attacks, OffersWaitForAHeistThatIsDueAtTheStartHoweverThatEnds) {
  StartAt = "board+store+heists";
  Start();
  for (const bool canBegin : {false, true}) {
    SCOPED_TRACE(canBegin);
    WhileClosed([&](IUser& user) {
      user.GetCounter("rolls_made").SetAmount(48);  // opens some
      MakeHeistDue(user);
      // The heist stays due, but nothing says which kind it is, so it can't begin.
      if (!canBegin) user.HeistData().Clear();
    });
    const auto isOffered = [&] { return Get<PopupManager>().IsExecutingPopups(); };
    bool wasOffered = false;
    Player.WaitUntil(
        [&] {
          // Looks for an offer each time the condition is checked, since one that came and went
          // before the heist would otherwise go unnoticed.
          wasOffered |= isOffered();
          return Player.Shown("Vault") || Of(User(), "heist_availability_points") == 0;
        },
        "the heist");
    EXPECT_FALSE(wasOffered);
    if (canBegin) {
      OpenCells(0, User().HeistData().Clicks.Value());
      Player.Click("Result/Collect");
    }
    Player.WaitUntil(isOffered, "an offer");
  }
}

// The attack can lift the player's points in the tournament over the threshold of a prize. The
// state has the prize at once, but the HUD may count it only when the player collects it.
TEST_F(Attacks, TheHudComesBackWithTheLootAndCountsACupsPrizeThatTheAttackHasWonOnlyWhenItIsCollected) {
  StartAt = "board+raids+heists+events";
  Start();
  const auto isSeen = [&] { return Player.Shown("TopPanel/Supply") && Player.Shown("EnergyPanel/Energy"); };
  const auto makeRaidDue = [](IUser& user) { user.GetCounter("raid_availability_points").SetAmount(1); };
  const auto winHuntsPrizeBeforeARaid = [](IUser& user) {
    user.GetCounter("pve_event_0_points").SetAmount(30);
    user.GetCounter("raid_availability_points").SetAmount(1);
  };
  // The rows build on each other: the points only grow from one to the next. Supply and Energy say
  // what the HUD must leave out when it comes back.
  const struct {
    void (*MakeDue)(IUser&);
    int PointsBefore;
    std::int64_t Supply, Energy;  // of the prize
  } attacks[] = {{makeRaidDue, 0, 0, 0},
                 {MakeHeistDue, 60, 400, 0},
                 {makeRaidDue, 235, 1000, 0},
                 {winHuntsPrizeBeforeARaid, 300, 0, 0},
                 {makeRaidDue, 485, 0, 20}};
  for (const auto& attack : attacks) {
    SCOPED_TRACE(attack.PointsBefore);
    // Gives the difference, so that the counter ends at exactly PointsBefore.
    Give("tournament_0_points", attack.PointsBefore - Of(User(), "tournament_0_points"));
    Bot bot(*this, {.Restarts = false, .OnlyRolls = true});
    bot.Play(0);
    ChangeClientAndServer(attack.MakeDue);
    // Waits first until the HUD has gone and then until it is back. With the second wait alone,
    // the bot would stop at once, before the attack.
    bot.StopAt([&] { return !isSeen(); });
    bot.StopAt(isSeen);
    // In the second row, the prize is 400. If the state has 1400, the panel has to show 1000 at
    // this moment.
    EXPECT_EQ(Player.TextOf("TopPanel/Supply"), NumberFormatter::AsLargeReward(Of(User(), "supply") - attack.Supply));
    // The number is followed by a tag. The "<" in the pattern keeps 20 from passing for 200.
    EXPECT_THAT(Player.TextOf("EnergyPanel/Energy"),
                testing::StartsWith(fmt::format("{}<", Of(User(), "energy") - attack.Energy)));
    bot.Play(0);  // the referee compares the HUD
  }
}

// With true, the scene of a heist's target can't be loaded. With false, it is the screen of the
// raid.
struct AttacksFailedLoads : Attacks, testing::WithParamInterface<bool> {};

TEST_P(AttacksFailedLoads, LeadBackToABoardThatRollsAndTheHeistIsPaid) {
  StartAt = "board+raids+heists";
  Start();
  Quit();
  Companion ann(Play.Services, "ann");
  Set(ann, "attacks_open", 1);
  if (GetParam()) {
    // The first base is loaded with the game.
    ChangeContent("Base/Bases.set.json", "\"HarbourScene\"", "\"LostScene\"");
    // Makes Ann the next target and gives her the base whose scene is lost.
    Play.Services.Room.TryWriteUserInfo(ann.Id, ServerUser().ReadOnly().HeistUser.UserInfoData);
    ServerUser().ReadOnly().HeistUser.Builder.SetValue(&ServerUser().Metadata().Builders.Get("BUILDER_BASE_2"));
  } else {
    ChangeContent("Screens/RaidScreens.json", "\"RaidScreen\"", "\"LostScreen\"");
  }
  const std::int64_t supply = Of(ServerUser(), "supply");
  // Both branches of the operator need the same type. MakeHeistDue returns nothing, so the other
  // one is cast to void.
  GetParam() ? MakeHeistDue(ServerUser()) : void(ServerUser().GetCounter("raid_availability_points").SetAmount(1));
  Player.ExpectsErrors = true;
  Start();
  Player.WaitUntil(
      [&] { return Of(User(), "raid_availability_points") + Of(User(), "heist_availability_points") == 0; }, "the end");
  EXPECT_THAT(Player.Errors, testing::Contains(testing::HasSubstr("Lost")));
  // A heist that can't be shown still pays its 400. The raid is dropped, and pays nothing.
  EXPECT_EQ(Of(User(), "supply"), supply + (GetParam() ? 400 : 0));
  Player.Errors.clear();
  RollOnce();
  WaitForServer();
  // The bool is compared as a number: one report for the heist, none for the raid.
  EXPECT_EQ(ann.AtServer().State().ReadOnly().HeistedEvents.ServerIndex.Value(), GetParam()) << "and nobody else";
}

INSTANTIATE_TEST_SUITE_P(Attacks, AttacksFailedLoads, testing::Bool());

// The player waits in the base until the raid comes, so the notice has to appear there and not on
// the board. A further minute then brings no second raid.
TEST_F(Attacks, TheFirstRaidOfAMadeUpPlayerComesSoonAndOnceAndIsToldInTheBase) {
  Start();
  WhileClosed([](IUser& user) { user.GetCounter("rolls_made").SetAmount(100); });
  BuildUpTo(*this, "base_1_2_0");
  Player.Run("frames 15\nclick ShelterButton\ngone DiceButton\nframes 60");
  Play.Pass(std::chrono::seconds(20));
  Player.Wait("RaidHeistWidget/Harm");
  EXPECT_TRUE(Get<GameStateMachineModel>().IsIn<BuilderState>());
  Look("RaidedInTheBase");
  // Leaves the base and enters it again, which shows the damage.
  Player.Run(
      "gone RaidHeistWidget\nback\nwait DiceButton\nframes 15\nclick ShelterButton\nwait DamagedBuilderBackground");
  Play.Pass(std::chrono::minutes(1));
  Player.Frames(10);
  EXPECT_EQ(ServerUser().ReadOnly().RaidedEvents.ServerIndex.Value(), 1);
}

// Leaving the board closes Ann's notice. It left the queue when it was shown, so the base goes on
// with Bob.
TEST_F(Attacks, NoticesComeOneAfterTheOtherAndTheOneThatLeavingCutsShortIsGone) {
  Start();
  // The values are in the order of the fields: no heist, a success, no avatar, and the name.
  for (const char* name : {"Ann", "Bob", "Cleo"}) Get<RaidHeistWidgetViewModel>().Enqueue({false, true, "", name});
  Player.Wait("RaidHeistWidget/Nickname=Ann");
  Player.Click("ShelterButton");
  Player.Run("wait LeaveBaseButton\nwait RaidHeistWidget/Nickname");
  EXPECT_EQ(Player.TextOf("RaidHeistWidget/Nickname"), "Bob");
  Player.Run("wait RaidHeistWidget/Nickname=Cleo");
  Player.WaitUntilGone("RaidHeistWidget");
}

// Ann's notice has to fade out when the fight begins, and mustn't return after it, although
// WidgetsManager opens an interrupted widget again. Bob's notice waits for the end of the fight.
TEST_F(Attacks, ANoticeThatAFightCutsShortLeavesWithItsClipAndOnlyTheNextComesAfterTheFight) {
  Start();
  auto& notices = Get<RaidHeistWidgetViewModel>();
  auto& fight = Get<ZombiePowerWidgetController>();
  notices.Enqueue({false, true, "", "Ann"});
  Player.Run("wait RaidHeistWidget/Nickname=Ann\nframes 20");
  int shows = 0;
  // Counts from here, when Ann's notice is already on the screen. So the one call that the test
  // expects at the end is Bob's.
  const Framework::Listener shown(notices.CallShow.OnCall, [&] { ++shows; });
  fight.Show(100, false, 1);
  Player.Wait("ZombiePowerWidget");
  // The notice is still there, because the clip "Hide" is running. It mustn't vanish at once.
  EXPECT_TRUE(Player.Shown("RaidHeistWidget"));
  Player.WaitUntilGone("RaidHeistWidget");

  notices.Enqueue({false, true, "", "Bob"});
  fight.Hide();
  Player.Wait("RaidHeistWidget/Nickname=Bob");
  Player.WaitUntilGone("RaidHeistWidget");
  Player.Frames(20);
  EXPECT_EQ(shows, 1);
}

// Covers the notice in four ways, for longer than it would otherwise stay. It must still be there
// a second after the cover has gone, and close within the next three, so its time stood still in
// between.
TEST_F(Attacks, ANoticeOutlastsWhatHidesIt) {
  StartAt = "board+menu+friends";
  Start();
  const std::pair<const char*, std::function<void(bool)>> covers[] = {
      {"the menu", [&](bool covers) { Player.Click(covers ? "OpenMenuButton" : "MenuPanel/CloseButton"); }},
      {"a window",
       [&](bool covers) { covers ? Player.Run("click OpenMenuButton\nclick FriendsButton") : Player.Back(); }},
      {"a popup",
       [&](bool covers) {
         if (!covers) return Player.Back();
         UserFriendsSharedData& friends = User().ReadOnly().UserFriends;
         friends.Friends.Add(5);
         // The popup opens by itself when the data names a new friend, so no click is needed.
         friends.NewInvitedFriend.SetValue(5);
         Player.Wait("NewFriendPopup");
       }},
      {"a minimised game", [&](bool covers) { Application->SetPaused(covers); }}};
  for (const auto& [name, cover] : covers) {
    SCOPED_TRACE(name);
    Get<RaidHeistWidgetViewModel>().Enqueue({false, true, "", "Ann"});
    Player.Run("wait RaidHeistWidget/Nickname=Ann\nframes 15");
    cover(true);
    Player.FramesFor(6);
    cover(false);
    Player.FramesFor(1);
    EXPECT_TRUE(Player.Shown("RaidHeistWidget"));
    Player.FramesFor(3);
    EXPECT_FALSE(Player.Shown("RaidHeistWidget"));
  }
}

// Checks the server's rules through companions alone, without starting the game itself.
struct AttackRules : Attacks {
  // Whether it has succeeded.
  static bool Raid(Companion& raider) {
    Set(raider, "raid_availability_points", 1);
    raider.Send(RaidDataRequest(raider.Metadata(), raider.Metadata().Raids.Get("default"), 0));
    // Tries one chest after the other without looking at the answers. One accepted pick is enough
    // for a verdict, and value throws if there is none.
    for (const RaidChestDescription& chest : RaidChestDescription::Enum()) raider.Send(OutgoingRaidRequest(chest));
    const bool success = raider.User().ReadOnly().Raid.Result.Value().value();
    EXPECT_TRUE(raider.Make("raid"));
    return success;
  }
};

// With the selector at 1, the server has to choose easy opponents: no mines and no damaged chests
// in 20 raids. The second round, with 0, shows that both do occur otherwise, so the first isn't
// passed by chance.
TEST_F(AttackRules, TheCarelessOpponentHasWholeChestsAndNoMine) {
  Companion ann(Play.Services, "ann");
  for (const int selector : {1, 0}) {
    Set(ann, "raid_opponent_selector", selector);
    int traps = 0, broken = 0;
    for (int raid = 0; raid < 20; ++raid) {
      traps += !Raid(ann);
      const auto& owner = ann.User().ReadOnly().Raid;
      EXPECT_EQ(LocalServer::BaseOf(Play.Services.Room, owner.UserInfo.PublicId.Value()).Builder,
                owner.Builder.Value());
      for (const auto& [number, chest] : ann.User().ReadOnly().Raid.ChestsRaided.Chests) broken += chest.IsDamaged();
    }
    // Compares two conditions, so one line checks both rounds: no trap with 1, at least one with
    // 0.
    EXPECT_EQ(traps == 0, selector == 1);
    EXPECT_EQ(broken == 0, selector == 1);
  }
}

TEST_F(AttackRules, WhoeverHasNothingBuiltHearsOnlyOfRaidsThatTheirMineHasStopped) {
  Companion ann(Play.Services, "ann"), bob(Play.Services, "bob");
  // Ann may raid Bob by his number only because he is her friend. The server refuses strangers.
  LocalServer::FriendsOf(ann.AtServer()).Friends.Add(bob.Id);
  const auto raidBob = [&] {
    Set(ann, "raid_availability_points", 1);
    ann.Send(RaidDataRequest(ann.Metadata(), ann.Metadata().Raids.Get("default"), bob.Id));
    ann.Send(OutgoingRaidRequest(RaidChestDescription::Enum().First));
    const bool success = ann.User().ReadOnly().Raid.Result.Value().value();
    EXPECT_TRUE(ann.Make("raid"));
    return success;
  };
  // The raid succeeds, but Bob has no building that it could harm, so the server gives him no
  // report.
  EXPECT_TRUE(raidBob());
  EXPECT_EQ(bob.User().ReadOnly().RaidedEvents.ServerIndex.Value(), 0);
  Set(bob, "mine", 1);
  EXPECT_FALSE(raidBob());
  // The mine stops one raid. It is used up for the server even before Bob has carried out
  // "raided", so the next raid succeeds.
  EXPECT_TRUE(raidBob());
  EXPECT_EQ(bob.User().ReadOnly().RaidedEvents.ServerIndex.Value(), 1);
  EXPECT_TRUE(bob.Make("raided"));
  EXPECT_EQ(Mails(bob.User(), MailBuilder::Enum().FailedRaid), 1);
}

// Until the first heist is over, the server offers only bases with at most five buildings, the
// size of the first stage. Afterwards, larger ones turn up as well.
TEST_F(AttackRules, TheFirstHeistLeadsToASmallBaseAndLaterOnesAnywhere) {
  Companion ann(Play.Services, "ann");
  Set(ann, "heist_opponent_selector", 1);
  // Asks for 20 targets and returns the largest number of buildings among them.
  const auto farthest = [&] {
    int farthest = 0;
    for (int target = 0; target < 20; ++target) {
      ann.Send(SetHeistUserDataRequest());
      const auto& owner = ann.User().ReadOnly().HeistUser;
      farthest = std::max(farthest, owner.Buildings.Count());
      EXPECT_EQ(LocalServer::BaseOf(Play.Services.Room, owner.UserInfoData.PublicId.Value()).Builder,
                owner.Builder.Value())
          << "everybody is found where they live";
    }
    return farthest;
  };
  EXPECT_EQ(farthest(), 5);
  MakeHeistDue(ann.AtServer().State());
  ann.AtServer().Store();
  ann.SignIn();
  EXPECT_TRUE(ann.Make("heist_big"));
  EXPECT_GT(farthest(), 5);
}

// Checks at three times how many points raids and heists bring to the tournament, and which kinds
// of heist the card gives. At the second time, "mega" replaces "large"; at the third, nothing
// counts.
TEST_F(AttackRules, TheTournamentCountsThemByTheBetAndTheMegaHeistTakesThePlaceOfTheLarge) {
  StartAt = "board+raids+heists+events";
  Companion ann(Play.Services, "ann");
  Set(ann, "roll_rate", 3);
  // The cast is to a reference, so it throws if this card is of another class.
  const auto& card =
      dynamic_cast<const AutoChanceCardDescription&>(ann.Metadata().ChanceCards.Get("chance_card_guest"));
  // Points for a bet of 1. They are multiplied by the factor: a "mega" heist with the bet 3 brings
  // 80 * 3 = 240.
  const std::map<std::string, int> worth{{"small", 30}, {"big", 50}, {"large", 80}, {"mega", 80}};
  const struct {
    int Minutes;
    std::string Richest;
    int Factor;
  } times[] = {{1, "large", 3}, {121, "mega", 3}, {291, "large", 0}};  // the last is in the tournament's break

  for (const auto& [minutes, richest, factor] : times) {
    SCOPED_TRACE(minutes);
    // The minutes count from StartTime, not from the previous round. So the clock moves on by the
    // part that is still missing.
    Play.Pass(std::chrono::milliseconds(StartTime + minutes * 60'000 - static_cast<std::int64_t>(Play.Clock().Get())));
    ASSERT_TRUE(ann.Make("empty"));
    const auto points = [&] { return Of(ann.AtServer().State(), "tournament_0_points"); };
    std::int64_t before = points();
    const bool success = Raid(ann);
    // A success with the factor 3 brings 120 points, and a failure 60. In the break, both bring 0.
    EXPECT_EQ(points() - before, (success ? 40 : 20) * factor);

    std::set<std::string> kinds;
    // The card decides on the kind. Twenty draws have to give each of the three expected kinds at
    // least once, and no other.
    for (int heist = 0; heist < 20; ++heist) {
      card.Reward->Award(ann.AtServer().State());
      ann.AtServer().Store();
      ann.SignIn();
      const std::string kind = ann.User().HeistData().Description.Value()->Id();
      before = points();
      ASSERT_TRUE(ann.Make("heist_" + kind));
      EXPECT_EQ(points() - before, worth.at(kind) * factor) << kind;
      kinds.insert(kind);
    }
    EXPECT_THAT(kinds, testing::UnorderedElementsAre("small", "big", richest));
  }
}

// Two real clients in processes of their own share one server. Bob raids Ann while her game is
// closed. She then starts hers and takes revenge, and Bob gets the notice while he is still
// playing.
TEST(AttackProcesses, AClientRaidsOneWhoHasLeftAndIsPaidBackWhileItPlays) {
  SharedServer server("board+base+raids+attacks");
  const auto play = [&](const char* name, const std::string& script) {
    // The function runs later, in the new process, so it keeps its own copies of the name and the
    // script.
    return [&, name, script] {
      server.PlayAs(name, [&](Engine::Player& player) {
        // Called for a step that the script's language doesn't know, here "revenge". The comma
        // discards the empty result of the click and returns true.
        player.OtherStep = [&](std::string_view, std::string_view) { return Attacks::PickFirstAttacker(player), true; };
        player.Run(script);
      });
    };
  };
  const auto state = [&](const char* uid) -> IUser& { return server.Services->Room.PlayerOf(uid).State(); };
  // Builds the script of a raid. `name` stands for the steps that choose the opponent in the open
  // list, so it may be several lines.
  const auto raidOn = [](const std::string& name) {
    return "wait SwitchOpponent\nframes 10\nclick SwitchOpponent\nframes 10\n" + name +
           "\nwait ScreenFader\ngone ScreenFader\nwait Aim0\nframes 10\nclick Aim0\nwait Collect\npressing "
           "Collect\nuntil "
           "DiceButton\n";
  };

  // They sign up one after the other, so that Ann is certain to be player1 and Bob player2.
  for (const char* name : {"ann", "bob"}) {
    LocalServer::Process signsUp(server.Folder / "first.log", play(name, ""));
    ASSERT_NO_FATAL_FAILURE(server.ServeToTheEnd(signsUp));
  }
  for (const char* uid : {"player1", "player2"}) {
    Attacks::BuildFirstStage(state(uid));
    state(uid).GetCounter("raid_availability_points").SetAmount(1);
  }
  const std::int64_t annsId = server.Services->Room.PlayerOf("player1").PublicId();
  // Makes Ann a friend of Bob, so that he can choose her from the list of friends.
  server.Services->Room.TryWriteUserInfo(annsId, state("player2").ReadOnly().UserFriends.Friends.Add(annsId).User);
  for (const char* uid : {"player1", "player2"}) server.Services->Room.PlayerOf(uid).Store();

  LocalServer::Process bob(
      server.Folder / "bob.log",
      play("bob", raidOn("click FriendsTab\nframes 5\nclick FriendItems/Go") + "wait RaidHeistWidget/Harm"));
  // Stops as soon as Bob's raid is paid, while his game is still running. It also stops if his
  // process ends early; the next check then fails and prints his output.
  server.ServeUntil([&] { return bob.Status() || Attacks::Of(state("player2"), "raid_availability_points") == 0; });
  ASSERT_EQ(state("player1").ReadOnly().RaidedEvents.ServerIndex.Value(), 1) << bob.Output();
  // Ann starts only now, when the raid on her has been reported, so Bob is in her list for
  // revenge.
  LocalServer::Process ann(server.Folder / "ann.log", play("ann", raidOn("revenge")));
  server.ServeToTheEnd(ann);
  server.ServeToTheEnd(bob);

  // Both picked Aim0, so each has the damage in the first chest.
  for (const char* uid : {"player1", "player2"}) {
    EXPECT_TRUE(state(uid).RaidChestsDamage().Chests[RaidChestDescription::Enum().First].IsDamaged()) << uid;
    EXPECT_EQ(Attacks::Mails(state(uid), MailBuilder::Enum().SuccessRaid), 1) << uid;
  }
  // Ann has used up her revenge, and her raid has put her on Bob's list.
  EXPECT_EQ(state("player1").ReadOnly().RevengePlayers.Count(), 0);
  EXPECT_EQ(state("player2").ReadOnly().RevengePlayers.Count(), 1);
}

}  // namespace
}  // namespace Zendrik::Game
