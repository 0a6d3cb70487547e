// Raids and heists in the whole game, against rivals and against another player.
#include <fmt/format.h>

#include <ranges>

#include "LocalServer/Tests/Companion.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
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
#include "Zendrik.Scripts/Features/Heists/HeistScreen.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Bot/Referee.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

using LocalServer::Companion;
using namespace Shared;

class Attacks : public GameTest {
 protected:
  Attacks() { StartAt = "board+base+raids+heists+attacks"; }

  static std::int64_t Of(IUser& user, std::string_view counter) { return user.GetCounter(counter).Amount(); }
  static int Mails(IUser& user, const MailBuilder& kind) { return user.ReadOnly().Mailbox.Mails[kind].Count(); }
  static void BuildFirstStage(IUser& user) {
    for (int card = 0; card < 5; ++card) user.GetBuilding(fmt::format("base_1_1_{}", card)).GradeIndex.SetValue(3);
  }
  static void MakeHeistDue(IUser& user) {
    HeistReward heist;
    heist.HeistId = "big";
    heist.Award(user);
    user.GetCounter("heist_kind").SetAmount(2);
    user.GetCounter("heist_availability_points").SetAmount(1);
  }
  static void Set(Companion& player, std::string_view counter, std::int64_t amount) {
    player.AtServer().State().GetCounter(counter).SetAmount(amount);
    player.AtServer().Store();
    player.SignIn();
  }

  void Give(std::string_view counter, std::int64_t amount) {
    WaitForServer();
    ServerUser().GetCounter(counter).Add(amount);
    User().GetCounter(counter).Add(amount);
  }
  void WhileClosed(const std::function<void(IUser&)>& change) {
    WaitForServer();
    Quit();
    change(ServerUser());
    Start();
  }
  void PickChest() {
    Player.Run("wait SwitchOpponent\nframes 10");
    for (int chest = 0; chest < 4; ++chest) {
      const std::string aim = fmt::format("Aim{}", chest);
      if (!Player.Shown(aim)) continue;
      EXPECT_TRUE(UIElementReferencesProvider::TryGetUiReferenceById(fmt::format("PathUI/widget_{}", chest + 1)));
      return Player.Click(aim);
    }
    FAIL() << "No chest can be picked.";
  }
  // The referee compares the states.
  void RollOnce() { Bot(*this, {.Restarts = false, .IsCalm = true}).Play(1); }
};

TEST_F(Attacks, ARaidIsPaidOnceThoughTheGameIsClosedAfterTheTap) {
  Start();
  Give("raid_availability_points", 1);
  EXPECT_TRUE(User().Metadata().Actions.Get("dice_roll").Check(User()).IsLeft());
  const std::int64_t supply = Of(User(), "supply");
  PickChest();
  WaitForServer();
  const bool success = ServerUser().ReadOnly().Raid.Result.Value().value();

  for (int start = 0; start < 2; ++start) {
    Restart();
    WaitForServer();
    EXPECT_EQ(Of(ServerUser(), "supply"), supply + (success ? 400 : 100));
    EXPECT_EQ(Of(User(), "raid_availability_points"), 0);
    EXPECT_EQ(ServerUser().ReadOnly().Raid.Result.Value(), std::nullopt);
  }
  RollOnce();
}

TEST_F(Attacks, TheVictimOfAnotherPlayerTakesRevengeAndRunsIntoTheirMine) {
  Start();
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
  for (int tries = 0; ann.User().ReadOnly().Raid.UserInfo.PublicId.Value() != id; ++tries) {
    ASSERT_LT(tries, 30);
    ASSERT_TRUE(ann.Send(RaidDataRequest(ann.Metadata(), rules, 0)).IsRight());
  }
  EXPECT_TRUE(ann.Send(OutgoingRaidRequest(chest)).IsRight());
  EXPECT_TRUE(ann.Send(OutgoingRaidRequest(RaidChestDescription::Enum().First)).IsRight());
  EXPECT_TRUE(ann.Send(RaidDataRequest(ann.Metadata(), rules, 0)).IsLeft()) << "the last is not paid";
  EXPECT_TRUE(ann.Make("raid"));
  EXPECT_FALSE(ann.Make("raid"));
  EXPECT_EQ(ServerUser().ReadOnly().RaidedEvents.ServerIndex.Value(), 1);

  Start();
  Player.Wait("RaidHeistWidget/Harm");
  WaitForServer();
  EXPECT_TRUE(User().RaidChestsDamage().Chests[chest].IsDamaged());
  EXPECT_EQ(Mails(User(), MailBuilder::Enum().SuccessRaid), 1);
  ASSERT_EQ(User().ReadOnly().RevengePlayers.Count(), 1);

  Give("raid_availability_points", 1);
  const std::int64_t supply = Of(User(), "supply");
  Player.Run("wait SwitchOpponent\nframes 10\nclick SwitchOpponent\nframes 10");
  Player.ClickAt(Player.PlaceToPress(*Player.Wait("RevengeItems").Children().at(1)->Children().back()).value());
  Player.WaitUntil([&] { return User().ReadOnly().Raid.UserInfo.PublicId.Value() == ann.Id; }, "her base");
  PickChest();
  EXPECT_TRUE(Player.Shown("Target/Revenge"));
  Player.Run("wait Blast\nwait Collect\nframes 30\nclick Collect\nwait DiceButton");
  WaitForServer();
  EXPECT_EQ(Of(User(), "supply"), supply + 100);
  EXPECT_EQ(User().ReadOnly().RevengePlayers.Count(), 0);
  EXPECT_TRUE(ann.Make("raided"));
  EXPECT_EQ(Of(ann.User(), "mine"), 0);
  EXPECT_EQ(Mails(ann.User(), MailBuilder::Enum().FailedRaid), 1);
  RollOnce();
}

TEST_F(Attacks, AfterDaysAwayAMineStopsOneRaidTheNextDoesDamageAndHeistsStopAtZero) {
  Start();
  BuildUpTo(*this, "base_1_2_0");
  Give("mine", 1);
  Quit();
  Play.Pass(std::chrono::days(5));
  Launch();
  Player.WaitUntil([&] { return ServerUser().ReadOnly().HeistedEvents.ServerIndex.Value() > 0; }, "the sign-in");
  Quit();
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
  EXPECT_EQ(Of(User(), "mine"), 0);
  EXPECT_EQ(Of(User(), "supply"), 0);
  EXPECT_EQ(User().ReadOnly().RaidedEvents.Events.Count() + User().ReadOnly().HeistedEvents.Events.Count(), 0);
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
  Player.Run("click ShelterButton\nwait DamagedBuilderBackground");
}

TEST_F(Attacks, AHeistGoesOnAfterARestartAndIsPaidOnceAtTheMatch) {
  Start();
  WhileClosed(MakeHeistDue);
  const std::int64_t supply = Of(User(), "supply"), clicks = User().HeistData().Clicks.Value();
  Player.Run("wait Vault\nframes 10\nclick Vault/Cell0\nclick Vault/Cell1");
  EXPECT_FALSE(Player.Shown("Result/Collect"));

  Restart();
  Player.Run("wait Vault\nframes 10");
  for (int cell = 2; cell < clicks; ++cell) {
    EXPECT_EQ(Of(User(), "supply"), supply);
    Player.Click(fmt::format("Vault/Cell{}", cell));
  }
  EXPECT_EQ(Get<HeistScreenPresenter>().State(), HeistScreenPresenter::StateType::HeistDone);
  EXPECT_EQ(Of(User(), "supply"), supply + 400);

  WhileClosed([&](IUser& user) {
    EXPECT_EQ(Of(user, "supply"), supply + 400);
    EXPECT_EQ(user.HeistData().Description.Value(), nullptr);
    MakeHeistDue(user);
  });
  Bot(*this, {.Restarts = false, .IsCalm = true}).PlayUntil([&] { return Of(User(), "heists_ended") == 2; });
  EXPECT_EQ(Of(User(), "supply"), supply + 800);
}

TEST_F(Attacks, ARealPlayerIsRobbedTwiceInARow) {
  Start();
  Quit();
  const std::int64_t id = ServerUser().PublicId().Value();
  Companion ann(Play.Services, "ann");
  for (int tries = 0; ann.User().ReadOnly().HeistUser.UserInfoData.PublicId.Value() != id; ++tries) {
    ASSERT_LT(tries, 30);
    ann.Send(SetHeistUserDataRequest());
  }
  for (int heist = 0; heist < 2; ++heist) {
    MakeHeistDue(ann.AtServer().State());
    ann.AtServer().Store();
    ann.SignIn();
    EXPECT_TRUE(ann.Make("heist_big"));
  }
  EXPECT_FALSE(ann.Make("heist_big"));
  const std::int64_t supply = Of(ServerUser(), "supply");

  Start();
  Player.Wait("RaidHeistWidget/Loot");
  Player.WaitUntil([&] { return Mails(User(), MailBuilder::Enum().Heist) == 2; }, "the mails");
  EXPECT_LT(Of(User(), "supply"), supply);
  EXPECT_EQ(User().ReadOnly().RevengePlayers.Count(), 1);
}

TEST_F(Attacks, TheThirdCardOfTheHeistComesWithTheLastClickAndCellsOfAnotherHeistAreDropped) {
  Start();
  const std::vector<std::string> kinds{"small", "big", "large"};
  for (int round = 0; round < 100; ++round) {
    const int clicks = 3 + round % 5;
    HeistCards("other", kinds, "big", 7, 12).Open(11);
    for (int cell = 0; cell < clicks; ++cell) {
      HeistCards cards("this", kinds, "big", clicks, 12);
      ASSERT_EQ(std::ssize(cards.OpenedCells()), cell);
      const std::string kind = cards.Open(cell);
      EXPECT_EQ(cards.IsComplete(), cell == clicks - 1);
      EXPECT_LE(std::ranges::count(cards.OpenedCells() | std::views::values, kind), kind == "big" ? 3 : 2);
    }
  }
  HeistCards("this", kinds, "big", 5, 12).Open(11);
  EXPECT_THAT(HeistCards("this", kinds, "big", 5, 9).OpenedCells(), testing::IsEmpty()) << "a smaller grid";
}

TEST_F(Attacks, CardsLeadTheBotToARaidAndAHeist) {
  StartAt = "board+raids+heists";
  Bot bot(*this, {.Seed = 2});
  bot.PlayUntil([&] { return bot.Met()["Raid"] > 0 && bot.Met()["Heist"] > 0; });
}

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

TEST_F(Attacks, ARaidThatTheServerRefusesIsCalledOff) {
  Start();
  PlayerPrefsWrapper().SetLong("Raid_RaidPlayerId", 123456);  // nobody
  Restart();
  Give("raid_availability_points", 1);
  Player.WaitUntil([&] { return Of(User(), "raid_availability_points") == 0; }, "the refusal");
  RollOnce();
}

}  // namespace
}  // namespace Zendrik::Game
