/*
 * Runs the rewards that settle what the server reports. A test plays the server by filling
 * User.ReadOnly(), awards a reward written as JSON, and checks the counters, the player's data and
 * the result. Reports of raids, heists and encounters are found by the number applied so far,
 * which a counter such as raided_applied_count keeps; for a tournament the counter is the lowest
 * index that can still be paid. The order of awards within a test therefore matters.
 */
#include <gtest/gtest.h>

#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Bosses/BossData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Heists/ApplyHeistedReward.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Notifications/NotificationDescriptions.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathGraphData.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Pvp/PvpRewards.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Raids/RaidRewards.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentDescription.h"
#include "Orvane.Local.Shared/Tournaments/TournamentRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

// What reaches a player from the server and from other players: raids, heists, encounters, tournaments and mail.
namespace Zendrik::Shared {

namespace {

struct ServerReports : testing::Test {
  TestPlayer Player{R"({
    "counters": {"supply": "default", "gems": "default", "mine": "default", "step": "default", "dice_roll_max": "default",
                 "raided_applied_count": "default", "heisted_applied_count": "default", "pvp_applied_count": "default",
                 "pvp_reward_mult": "double", "min_tournament_cup": "default"},
    "randoms": {"dice": {}, "airdrop_reward": {}, "pvp_combat": {}},
    "buildings": {"tent": [3, [["", "empty"]]]},
    "builders": {"camp": {"buildings": ["tent"]}},
    "raids": {"default": {"available_requirement": "true", "true_reward": {"counter": ["gems", 10]},
                          "false_reward": {"counter": ["gems", 1]}}},
    "tournaments": {"cup": ["", "", "", [{"counter": ["gems", 100]}, {"counter": ["gems", 1]}]], "league": ["", "", "", []]},
    "tile": {"grass": {"default": ["", "", 1]},
             "pvp_combat": {"default": {"view_description": "", "idle_view_description": "", "default_weight": 1,
                                        "stand": ["empty", "start_pvp"]}}},
    "pvp_combats": {"bot": {"airdrop_rewards": "crate", "combat_starting_distance": 5}},
    "airdrop_rewards": {"crate": {"rewards": [{"id": "gems", "count": 1, "reward": {"counter": ["gems", 7]}}]}},
    "bosses": {"brute": ["true", 1, "empty", {"combat_reward_id": "", "npcs": [], "fail_reward": "empty", "random": "dice"}]}})"};
  IUser& User = Player.User;
  ReadOnlyData& Server = User.ReadOnly();

  // Awards a reward and gives its result as the type that Kind names; a result of another type
  // makes the cast throw std::bad_cast. The result is kept in _results, so the reference stays
  // good for the rest of the test.
  template <class Kind>
  const typename Kind::Result& Award(std::string_view reward) {
    return dynamic_cast<const typename Kind::Result&>(*_results.emplace_back(Player.Award(reward)));
  }

 private:
  // Declared last and so destroyed first, while the player that the results refer to still exists.
  std::vector<AwardResult> _results;
};

TEST_F(ServerReports, ARaidSpendsAMineOrDamagesAChest) {
  // One player goes through all four cases in turn, so the builder chosen in the second is still
  // there in the fourth. The position of a case is also the index of its report and of its chest.
  const struct {
    const char* Before;
    bool IsReported, Damages;
  } raids[] = {
      {"[]", true, false},  // nothing is built
      {R"([{"set_current_builder": ["camp"]}, {"counter": ["mine", 1]}])", true, false},
      {"[]", false, false},
      {"[]", true, true},
  };
  for (int i = 0; const auto& raid : raids) {
    SCOPED_TRACE(i);
    const RaidChestDescription& target = RaidChestDescription::Enum()[i];
    if (raid.IsReported) {
      RaidedEventData& report = Server.RaidedEvents.Events.Add(i);
      report.Chest.SetValue(&target);
      report.Attacker.Name.SetValue("Bo");
    }
    Player.Award(raid.Before);
    EXPECT_EQ(Award<ApplyRaidedReward>(R"("apply_raided")").Success, raid.Damages);
    const ChestDamageData& chest = User.RaidChestsDamage().Chests[target];
    EXPECT_EQ(chest.IsDamaged(), raid.Damages);
    EXPECT_EQ(chest.Attacker.Name.Value() == "Bo", raid.Damages);
    // A reported raid that does no damage marks the chest as exploded. Without a report the chest
    // stays untouched.
    EXPECT_EQ(chest.Exploded.Value(), raid.IsReported && !raid.Damages);
    // The mine of the second case has been spent, which is why that raid did no damage.
    EXPECT_EQ(Player.Counter("mine"), 0);
    // The count rises even in the third case, which has no report; otherwise the fourth report, at
    // index 3, would not be found. The checks above use i, so it moves on only here.
    EXPECT_EQ(Player.Counter("raided_applied_count"), ++i);
  }
  Server.RaidedEvents.Events.Add(4);  // names no chest
  EXPECT_FALSE(Award<ApplyRaidedReward>(R"("apply_raided")").Success);
  EXPECT_EQ(Player.Counter("raided_applied_count"), 5);
  EXPECT_TRUE(Server.RaidedEvents.Events[3].HasBuilderDamage.Value());
  EXPECT_EQ(User.RaidChestsDamage().LastDamageBuildingGroup.Value(), 3);
}

TEST_F(ServerReports, ThePlayersRaidPaysByTheVerdict) {
  Server.Raid.Description.SetValue(&Player.Configuration.Raids.Get("default"));
  EXPECT_EQ(ErrorOf([&] { Player.Award(R"("apply_raid_result")"); }), "The raid has no result");
  // The false verdict pays 1 gem and the true one 10 more, which makes 11.
  for (const auto& [verdict, gems] : {std::pair{false, 1}, {true, 11}}) {
    Server.Raid.Result.SetValue(verdict);
    EXPECT_EQ(Award<ApplyRaidReward>(R"("apply_raid_result")").Success, verdict);
    EXPECT_EQ(Player.Counter("gems"), gems);
  }
}

TEST_F(ServerReports, AHeistTakesNoMoreThanThereIsAndItsResultOutlivesTheReport) {
  Player.Award(R"([{"counter": ["supply", 30]}, {"counter": ["gems", 30]}])");
  HeistedEventData& report = Server.HeistedEvents.Events.Add(0);
  for (const auto& [counter, amount] : {std::pair{"supply", 50}, {"gems", 20}}) {
    HeistedCounterData& loss = report.HeistedCounters.Add();
    loss.CounterId.SetValue(counter);
    loss.Amount.SetValue(amount);
  }
  const auto& result = Award<ApplyHeistedReward>(R"("apply_heisted")");
  // The result must hold its own copy, as it is read after the report is gone. Its amounts are
  // what was taken: 30 supply, though 50 were reported, and 20 of the 30 gems.
  Server.HeistedEvents.Events.Clear();
  EXPECT_EQ(Player.Counter("supply"), 0);
  EXPECT_EQ(Player.Counter("gems"), 10);
  EXPECT_EQ(result.Heist.HeistedCounters[0].Amount.Value(), 30);
  EXPECT_EQ(result.Heist.HeistedCounters[1].Amount.Value(), 20);

  // One heist is applied, so the next is sought at index 1, where there is none. The error must
  // leave the counter at 1, or a later report would be skipped.
  EXPECT_THROW(Player.Award(R"("apply_heisted")"), Framework::KeyNotFoundError);
  EXPECT_EQ(Player.Counter("heisted_applied_count"), 1);
}

TEST_F(ServerReports, EachEntryOfATournamentIsPaidOnce) {
  const auto enter = [&](int index, const char* tournament, int place, bool isFinished) {
    TournamentData& entry = Server.Tournaments.Events.Add(index);
    entry.Description.SetValue(&Player.Configuration.Tournaments.Get(tournament));
    entry.PlaceNumber.SetValue(place);
    entry.IsFinished.SetValue(isFinished);
  };
  const char* apply = R"({"apply_tournament": ["cup"]})";
  enter(2, "league", 0, true);
  EXPECT_FALSE(Player.IsMet(R"("any_tournament_active")"));
  enter(5, "cup", 40, false);
  EXPECT_TRUE(Player.IsMet(R"("any_tournament_active")"));
  EXPECT_FALSE(Player.IsMet(R"({"tournament_finished": ["cup"]})"));
  enter(3, "cup", 0, true);  // behind the later one in the list
  EXPECT_TRUE(Player.IsMet(R"({"tournament_finished": ["cup"]})"));

  // Entry 3 is paid before entry 5, though it was added later: place 0 gives 100 gems. Entry 5 has
  // place 40, beyond the two rewards, and gets the last of them, index 1, for 1 gem.
  EXPECT_EQ(Award<ApplyTournamentReward>(apply).Index, 3);
  EXPECT_EQ(Award<ApplyTournamentReward>(apply).PlaceIndex, 1);
  // Paying entry 5 has moved min_tournament_cup to 6, and there is no cup entry from 6 on.
  EXPECT_EQ(ErrorOf([&] { Player.Award(apply); }), " tournament not found: 'cup'");
  // A place below 0 is an error and is not moved to the nearest reward. Nothing is paid and the
  // counter stays at 6, so the entry is not used up.
  enter(6, "cup", -1, true);
  EXPECT_EQ(ErrorOf([&] { Player.Award(apply); }), "The tournament 'cup' has no reward for place -1");
  EXPECT_EQ(Player.Counter("gems"), 101);
  EXPECT_EQ(Player.Counter("min_tournament_cup"), 6);
}

TEST_F(ServerReports, AnEncounterRunsFromTheRollToItsEnd) {
  PathGraphData& path = User.CurrentPath().GraphData;
  int last = path.AddStartTile(Player.Configuration.Tiles.Get("grass"));
  path.CurrentTileIdData.SetValue(last);
  for (const char* tile : {"grass", "grass", "pvp_combat", "grass"})
    last = path.AddTile(last, Player.Configuration.Tiles.Get(tile));
  PvpData& pvp = User.PvpData();

  // An unknown bot has to be refused before anything is scheduled.
  EXPECT_THROW(Player.Award(R"({"bot_pvp": ["nobody"]})"), Framework::ArgumentError);
  EXPECT_FALSE(pvp.IsPvpScheduled.Value());
  // The pvp tile lies three steps ahead, too far for a throw of at most 2, so the roll below fails
  // and changes nothing. Four encounters count as applied, so the report of this one has index 4.
  Player.Award(R"([{"bot_pvp": ["bot"]}, {"counter": ["dice_roll_max", 2]}, {"counter": ["pvp_applied_count", 4]}])");
  EXPECT_TRUE(pvp.IsPvpScheduled.Value());
  EXPECT_EQ(ErrorOf([&] { Player.Award(R"("roll_to_pvp")"); }), "Not found tile with pvp at nearest 6 tiles");
  EXPECT_FALSE(pvp.ReplaceTileToPvp.Value());

  Player.SetCounter("dice_roll_max", 6);
  // The roll is the distance to the tile, 3, and not a random number: the seed of the dice is
  // still 0 afterwards.
  EXPECT_EQ(Award<RollDiceToPvpReward>(R"("roll_to_pvp")").GetLongValueNew(), 3);
  EXPECT_EQ(User.GetRandom("dice").Seed(), 0);
  EXPECT_EQ(pvp.PvpAwaiting.Value(), 4);
  EXPECT_TRUE(pvp.ReplaceTileToPvp.Value());
  Player.Award(R"("start_pvp")");
  EXPECT_FALSE(pvp.ReplaceTileToPvp.Value());

  // The report with index 4 has not arrived. The failed award must not count the encounter as
  // applied, since the same award succeeds below.
  EXPECT_THROW(Player.Award(R"("apply_pvp_result")"), Framework::KeyNotFoundError);
  PvpCombatResultData& report = Server.PvpCombatResults.Events.Add(4);
  report.Seed.SetValue(99);
  report.FirstUserData.Decision.SetValue(&PvpDecisionDescription::Enum().Greet);
  report.SecondUserData.Decision.SetValue(&PvpDecisionDescription::Enum().Greet);
  // Of an earlier configuration, for whose prizes there is no room.
  auto& received = pvp.AirdropRewards[Player.Configuration.AirdropRewards.Get("crate")].RewardsReceived;
  received.Add("coins");
  const auto& settled = Award<ApplyPvpCombatReward>(R"("apply_pvp_result")");
  // The crate has one prize, so one received id is kept: "coins" goes out and "gems" comes in.
  EXPECT_EQ(received.Count(), 1);
  EXPECT_TRUE(received.ContainsKey("gems"));
  Server.PvpCombatResults.Events.Clear();
  EXPECT_EQ(settled.PvpResultId, "pvp_deal_action");
  EXPECT_EQ(settled.ResultData.Seed.Value(), 99);
  EXPECT_EQ(GetOfType<ICounterAwardResult>(settled).size(), 1u);
  EXPECT_EQ(Player.Counter("pvp_applied_count"), 5);

  // Eleven results are tracked and the latest ten kept. The first true drops out, so the nine
  // false ones start at index 0 and the last true is at 9.
  Player.Award(R"([{"track_pvp_result": [true]}, {"repeated_reward": [9, {"track_pvp_result": [false]}]},
                   {"track_pvp_result": [true]}, "pvp_state"])");
  ASSERT_EQ(pvp.PvpResults.Count(), 10);
  EXPECT_FALSE(pvp.PvpResults[0].Value());
  EXPECT_TRUE(pvp.PvpResults[9].Value());
  EXPECT_FALSE(pvp.IsPvpScheduled.Value());
  // Stands for no awaited report, as 0 is a valid index.
  EXPECT_EQ(pvp.PvpAwaiting.Value(), -1);
  EXPECT_EQ(pvp.BotCombatId.Value(), nullptr);
}

TEST_F(ServerReports, ABossIsActiveBeforeItIsKilled) {
  User.GetBoss("brute").Select();
  EXPECT_TRUE(Player.IsMet(R"({"boss_activity": ["brute"]})"));
  EXPECT_FALSE(Player.IsMet(R"({"boss_killed": ["brute"]})"));
  // Selecting the boss made it active but did not count as killing it; that takes this call.
  User.GetBoss("brute").Kill();
  EXPECT_TRUE(Player.IsMet(R"({"boss_killed": ["brute"]})"));
}

TEST_F(ServerReports, MailsArriveKindAfterKindWithTheRewardOfTheirLatestBytes) {
  MailboxSharedData sent;
  sent.Mails[MailBuilder::Enum().PvpWin].Add();
  // The gift is added after the win but arrives before it, at 0, because the received list goes by
  // kind and not by the order of adding.
  auto& gift = Cast<RewardMailData>(sent.Mails[MailBuilder::Enum().Reward].Add());
  // Sends the whole mailbox again into the same server data, so the mail that is already there
  // gets new bytes. A reward decoded earlier and kept would be wrong after the next push.
  const auto push = [&](const Framework::Bytes& reward) {
    gift.RewardBytes.SetValue(reward);
    Framework::BinaryWriteStream image;
    sent.WriteBinary(image);
    const Framework::Bytes bytes = image.ToArray();
    Framework::BinaryReadStream stream(bytes);
    EXPECT_TRUE(Server.Mailbox.ReadImage(stream));
    return Cast<RewardMailData>(*Server.Mailbox.GetMails().at(0)).Reward();
  };
  EXPECT_EQ(push({}), nullptr);
  // Bytes that can't be read as a reward give null, as no bytes do, and the mailbox itself is
  // still read.
  EXPECT_EQ(push(Framework::Bytes(8, 0xFF)), nullptr);
  const RewardPointer reward = push(Serialization::CompileJson<RewardPointer>(R"({"counter": ["gems", 3]})"));
  ASSERT_NE(reward, nullptr);
  reward->Award(User);
  EXPECT_EQ(Player.Counter("gems"), 3);
  EXPECT_EQ(Cast<MailWithUserData>(*Server.Mailbox.GetMails().at(1)).IconID(), "pvp_win_action");
}

TEST(Notifications, TakeAnyOfTheirViews) {
  TestPlayer player(R"({"local_notifications": {
    "energy": ["game", "true", 500, [["a", "text"], ["b", "text"]]], "mute": ["game", "true", 1, []]}})");
  const auto& notifications = player.Configuration.LocalNotifications;
  std::set<std::string> titles;
  // Each call picks one view. If both are equally likely, 64 independent picks miss one of them
  // with a chance of 2 in 2^64.
  for (int i = 0; i < 64; ++i) titles.insert(notifications.Get("energy").CreateNotification(player.User).Title);
  EXPECT_EQ(titles, (std::set<std::string>{"a", "b"}));
  EXPECT_EQ(notifications.Get("energy").CreateNotification(player.User).Delay, 500);
  // An empty list of views passes when the configuration is read and fails only here, when one has
  // to be picked.
  EXPECT_THROW(notifications.Get("mute").CreateNotification(player.User), Framework::InvalidOperationError);
}

TEST(StoreProducts, AreKeptByTheirStore) {
  const TestConfiguration configuration(R"({"store_products": {"chest": {"store_products": {
    "google_play": {"google_play_store_product": ["chest_1"]}, "test": {"test_store_product": {"price": 0.99}}}}}})");
  const auto& products = configuration.StoreProducts.Get("chest").StoreProducts;
  // The store's name in the JSON has become a pointer to its StoreInfo item, which is the key.
  // Find returns a pointer to the stored pointer, hence the two dereferences, and null for a store
  // without a product.
  EXPECT_EQ((*products.Find(&StoreInfo::Enum().GooglePlay))->IdInStore, "chest_1");
  EXPECT_EQ(dynamic_cast<const TestStoreProduct&>(**products.Find(&StoreInfo::Enum().Test)).Price, 0.99);
  EXPECT_EQ(products.Find(&StoreInfo::Enum().Apple), nullptr);
}

}  // namespace

}  // namespace Zendrik::Shared
