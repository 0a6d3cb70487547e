/*
 * Tests the amounts, requirements, prices and awards that depend on a player's state, most of them
 * against one small JSON configuration. The fixture builds a new player for each test that uses
 * it. The tests parse short JSON snippets, change the player's data directly, and read the
 * results. The main test runs through a table of amounts, each read before and after a change that
 * an observer has to be told of.
 */
#include <gmock/gmock.h>

#include "Orvane.Local.Shared/Actions/ActionNames.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleData.h"
#include "Orvane.Local.Shared/Stashes/StashData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace Zendrik::Shared {

namespace {

// Many expected results follow from these numbers. Supply starts at 495 with a maximum of 500, so
// only 5 more fit. The hut has four grades and therefore three upgrades, for 100, 300 and 401
// supply. The 300 stands in a list with other prices, where it has to be found.
constexpr std::string_view Configuration = R"({
  "counters": {
    "supply": {"default": {"max_value": 500, "default_value": 495}},
    "builder_repair_price_percentage": {"default": {"default_value": 50}},
    "points": "default",
    "dice_roll_max": {"default": {"default_value": 2}}
  },
  "actions": {
    "up0": {"price": {"counter": ["supply", 100]}},
    "up1": {"price": ["free", {"counter": ["dice_roll_max", 1]}, {"counter": ["supply", 300]}]},
    "up2": {"price": {"counter": ["supply", 401]}},
    "trade": {"price": {"collection": ["pair", 2]}}
  },
  "builders": {"camp": [["wall", "hut"], "up0", "true"], "town": [[], "up0", "true"]},
  "buildings": {"wall": [0, [["w", ""]]], "hut": [1, [["h0", "up0"], ["h1", "up1"], ["h2", "up2"], ["h3", ""]]]},
  "equipment": {"hat": [0, [[[["e0", "up2"]], "first"], [[["e1", "up1"], ["e2", ""]], "second"]]]},
  "equipment_collection": {"first": {}, "second": {}},
  "stat_maps": {"all": [{"up0": [{"power": {"amount": 1.5}}], "up1": [{"power": {"amount": 2.25}}], "up2": [{"power": {"amount": 10}}]}]},
  "collection_items": {"ace": [0, "none", 0, "buy", "convert", 1], "king": [0, "none", 0, "buy", "convert", 1]},
  "collections": {"pair": [["ace", "king"], "claim", "true"], "empty": [[], "claim", "true"]},
  "resource_ranges": {"packs": [[0, 100, 100, 500], [10, 20, 25, 30]]},
  "products": {"pack": ["up0"]},
  "offers": {"sale": {"default": ["pack", "", "store", "true", "true"]}},
  "offer_collections": {"chain": ["weekly", "false", ["sale"]]},
  "heist_opponents": {"weak": [0, 0, 0], "strong": [0, 0, 0]},
  "stashes": {"mine": {}},
  "schedules": {
    "weekly": [0, true, [{"schedule_duration": 300}, {"schedule_gap": 700}]],
    "hunt": [500, false, [{"schedule_duration": 100}]],
    "cup": [0, false, [{"schedule_duration": 800}]]
  },
  "tournaments": {"league": ["cup", "points", "complete", []]},
  "events": {
    "hunt": {"pve_event": ["true", "empty", "empty", "empty", "hunt", [], "points"]},
    "cup": {"tournament_event": ["true", "empty", "empty", "empty", "cup", [], "league"]}
  },
  "tile": {
    "plain": {"default": ["look", "idle", 1, false, 6]},
    "lair": {"default": ["look", "idle", 1, false, 6, "empty", ["empty", {"random_boss": ["dice", []]}]]}
  },
  "blackboards": {"board": {}},
  "path_templates": {"straight": [[], "board", "plain", [], 1, "supply"]},
  "paths": {"road": ["go", "area", "straight", "woods", 1], "river": ["go", "area", "straight", "woods", 1]}
})";

struct StateAmounts : testing::Test {
  StateAmounts() {
    User.CurrentPath().PathData.SetValue(&Player.Configuration.Paths.Get("road"));
    // This schedule belongs to an offer collection, not to an event. It runs for 300, pauses for
    // 700 and starts again, so it changes at 300 and at 1000.
    User.Time().Schedule().GetOrCreate(Player.Configuration.Schedules.Get("weekly"));
  }

  TestPlayer Player{Configuration, 10};
  IUser& User = Player.User;
};

// Each case goes on from the state that those before it have left.
TEST_F(StateAmounts, FollowTheStateThatTheyRead) {
  struct Case {
    std::string_view Json;
    std::int64_t Before;
    std::function<void()> Change;  // which its influences must tell of
    // Stats lose their fraction here: 1.5 + 2.25 = 3.75 is read as 3, and the hat's 10 + 2.25 as
    // 12. The average rate is rounded, with halves going to the even number: 5 / 2 = 2.5 becomes
    // 2, but 7 / 2 = 3.5 becomes 4.
    std::int64_t After;
  };
  ReadOnlyData& server = User.ReadOnly();
  StageStatisticsData& stage = User.CurrentPath().StageStatisticsData;
  // The raid target's counters are separate from the player's own. A new entry counts as 0, not as
  // the default of 495, and can later hold 1500 in spite of the maximum of 500.
  LongData& targetSupply = server.Raid.Counters.Add(Player.Configuration.Counters.Get("supply"));
  // The hut is the camp's only building in group 1. Its last two upgrades set the repair price,
  // whatever its present grade: (401 + 300) * 50 / 100 = 350, without the remainder.
  const auto damage = [&] {
    User.RaidChestsDamage().DamagedBuilder.SetValue(&Player.Configuration.Builders.Get("camp"));
    User.RaidChestsDamage().LastDamageBuildingGroup.SetValue(1);
    // The repair amount names only its chest as an influence, so this is the step that its
    // observer hears of. Chest 2 needs damage, too: without it, the amount would be 0 before any
    // building is looked up, and the error expected below wouldn't occur.
    for (const auto& [chest, state] : User.RaidChestsDamage().Chests) state.DamageAmount.SetValue(2);
  };
  // The last cases move the time forward. The hunt is active from 500 to 600, so the active pve
  // schedules give 0 before 500, and 600 from then on. The first schedule to complete is the hunt
  // at 600, then the cup at 800. After that, only the weekly gap is left, which ends at 1000.
  const Case cases[] = {
      {R"({"building_grade": "hut"})", 0, [&] { User.GetBuilding("hut").GradeIndex.SetValue(1); }, 1},
      {R"({"builder_stat": ["all", "power"]})", 1, [&] { User.GetBuilding("hut").GradeIndex.SetValue(2); }, 3},
      {R"({"equipment_stat": ["all", "power"]})", 0, [&] { User.GetEquipment("hat").GradeIndex.SetValue(2); }, 12},
      {R"("equipment_collection_index")", 0,
       [&] { User.EquipmentCollection().Current.SetValue(&Player.Configuration.EquipmentCollection.Get("second")); },
       1},
      {R"({"builder_repair_amount": "1"})", 0, damage, (401 + 300) / 2},
      {R"({"collection_item": "ace"})", 0, [&] { User.GetCollectionItem("ace").Collected.SetValue(3); }, 3},
      {R"({"dynamic_range_value": ["packs", "supply"]})", 20, [&] { Player.SetCounter("supply", 500); }, 30},
      {R"({"offer_bought": "sale"})", 0, [&] { User.GetOffer("sale").BoughtAmount.SetValue(4); }, 4},
      {R"({"offer_collection_index": "chain"})", 0, [&] { User.GetOfferCollection("chain").CurrentIndex.SetValue(1); },
       1},
      {R"({"raid_user": "supply"})", 0, [&] { targetSupply.SetValue(1500); }, 1500},
      {R"("heisted")", 0, [&] { server.HeistedEvents.ServerIndex.SetValue(5); }, 5},
      {R"("raided")", 0, [&] { server.RaidedEvents.ServerIndex.SetValue(6); }, 6},
      {R"("pvp_combat_results")", 0, [&] { server.PvpCombatResults.ServerIndex.SetValue(7); }, 7},
      {R"({"statistic": "max_rating"})", 0,
       [&] { server.Statistics[UserStatisticDescription::Enum().MaxRating].SetValue(8); }, 8},
      {R"("current_stage")", 1, [&] { User.GetPath("road").Stage.SetValue(3); }, 3},
      {R"("paths_passed")", 0, [&] { User.GetPath("road").IsOpened.SetValue(true); }, 1},
      {R"("stage_avg_rate")", 0, [&] { stage.TrackStand(2), stage.TrackStand(3); }, 2},
      {R"("stage_avg_rate")", 2, [&] { stage.RateSum.SetValue(7); }, 4},
      {R"({"schedule_next_ts": "weekly"})", 300, [&] { Player.SetTime(300); }, 1000},
      {R"({"first_schedule_next_ts": {"and": ["pve", {"state": ["Active"]}]}})", 0, [&] { Player.SetTime(500); }, 600},
      {R"({"first_schedule_next_ts": {"next_state": ["Completed"]}})", 600, [&] { Player.SetTime(600); }, 800},
      {R"({"first_schedule_next_ts": {"or": ["tournament", {"state": ["Gap"]}]}})", 800, [&] { Player.SetTime(800); },
       1000},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.Json);
    const Amount& amount = Player.Keep<AmountPointer>(test.Json);
    EXPECT_EQ(amount.GetLong(User), test.Before);
    bool told = false;
    const SharedDataObserver observer(amount, User, [&] { told = true; });
    test.Change();
    // Checked separately from the value, because GetLong reads the state itself and could be right
    // without any notification.
    EXPECT_TRUE(told);
    EXPECT_EQ(amount.GetLong(User), test.After);
  }

  EXPECT_EQ(Player.Double(R"({"builder_stat": ["all", "power"]})"), 3.75);
  EXPECT_EQ(Player.Long(R"("builder_max_quantity_amount")"), 1);
  EXPECT_EQ(Player.Long(R"({"heist_opponent_index": "strong"})"), 1);
  // The target has no entry for this counter, so it counts as 0, although the player's own default
  // is 2.
  EXPECT_EQ(Player.Long(R"({"raid_user": "dice_roll_max"})"), 0);
  // Three aces don't help while there is no king: the smallest count decides.
  EXPECT_EQ(Player.Long(R"({"min_collection_item": "pair"})"), 0);
  // Without items there is no smallest count, and the largest number stands in for it.
  EXPECT_EQ(Player.Long(R"({"min_collection_item": "empty"})"), MaxLong);
  EXPECT_EQ(Player.Long(R"({"builder_repair_amount": "0"})"), 350);
  // Chest 2 belongs to the second building of a group, and group 1 of the camp has just one.
  EXPECT_EQ(ErrorOf([&] { Player.Long(R"({"builder_repair_amount": "2"})"); }),
            "No building found for builder camp with group 1");
}

// An observer must not hold on to an entry that has been removed from the target's counters. Each
// activation has to find the entry anew: the value is 0 while there is none, and a later entry is
// followed again.
TEST_F(StateAmounts, OfTheRaidTargetAreObservedAgainAfterTheirEntryHasGone) {
  auto& counters = User.ReadOnly().Raid.Counters;
  const CounterDescription& supply = Player.Configuration.Counters.Get("supply");
  counters.Add(supply).SetValue(1500);
  LongAmountObserver loot(User, Player.Keep<AmountPointer>(R"({"raid_user": "supply"})"));

  counters.Remove(supply);
  loot.Activate();
  EXPECT_EQ(loot.Value(), 0);
  loot.Deactivate();

  LongData& next = counters.Add(supply);
  loot.Activate();
  next.SetValue(70);
  EXPECT_EQ(loot.Value(), 70);
}

// Both configurations have a schedule named hunt, but only the first has a pve event that uses it.
// The first is asked before the other player exists, so event schedules remembered across
// configurations would show up as a wrong answer for the second.
TEST_F(StateAmounts, OfEventSchedulesAreThoseOfEachConfiguration) {
  constexpr std::string_view next = R"({"first_schedule_next_ts": "pve"})";
  ASSERT_EQ(Player.Long(next), 500);
  TestPlayer other(R"({"schedules": {"hunt": [500, false, [{"schedule_duration": 100}]]}})");
  other.User.Time().Schedule().GetOrCreate(other.Configuration.Schedules.Get("hunt"));
  EXPECT_EQ(other.Long(next), 0);
}

// The trade costs 2 of each card, so a third ace can't replace a missing king. Once there are two
// kings, paying leaves 3 - 2 = 1 ace and 2 - 2 = 0 kings.
TEST_F(StateAmounts, PayWithEveryCardOfACollection) {
  User.GetCollectionItem("ace").Collected.SetValue(3);
  User.GetCollectionItem("king").Collected.SetValue(1);
  EXPECT_TRUE(Player.Make("trade").IsLeft());
  User.GetCollectionItem("king").Collected.SetValue(2);
  EXPECT_TRUE(Player.Make("trade").IsRight());
  EXPECT_EQ(Player.Long(R"({"collection_item": "ace"})"), 1);
  EXPECT_EQ(Player.Long(R"({"collection_item": "king"})"), 0);
}

TEST_F(StateAmounts, BookTheSupplyThatWasReallyGained) {
  // Of the 10 awarded, only 500 - 495 = 5 fit below the maximum, and only these may be counted.
  Player.Award(R"({"path_supply": ["supply", 10]})");
  EXPECT_EQ(User.CurrentPath().StageStatisticsData.SupplyCollected.Value(), 5);
}

TEST_F(StateAmounts, RequireWhatAStashOrTheServerHolds) {
  constexpr std::string_view isEmpty = R"({"stash_requirement": ["mine", {"amount": ["equal", "supply", 0]}]})";
  EXPECT_FALSE(Player.IsMet(isEmpty));
  // The player's own supply is still 495, so the requirement can only be met by reading the
  // stash's counter.
  User.GetStash("mine").GetCounter("supply").SetAmount(0);
  EXPECT_TRUE(Player.IsMet(isEmpty));

  EXPECT_FALSE(Player.IsMet(R"("has_raid_result")"));
  // A result of false is enough: what matters is that there is one.
  User.ReadOnly().Raid.Result.SetValue(false);
  EXPECT_TRUE(Player.IsMet(R"("has_raid_result")"));
}

TEST_F(StateAmounts, RequireAStraightWayWithoutABossForAScheduledFight) {
  const auto isMet = [&] { return Player.IsMet(R"("pvp_scheduled")"); };
  const TileDescription& plain = Player.Configuration.Tiles.Get("plain");
  PathGraphData& graph = User.CurrentPath().GraphData;
  const int start = graph.AddStartTile(plain);
  graph.CurrentTileIdData.SetValue(start);
  const int next = graph.AddTile(start, plain);
  // The lair is three steps ahead of the current tile, behind two plain ones. A highest roll of 2
  // can't reach it, but 3 can.
  graph.AddTile(graph.AddTile(next, plain), Player.Configuration.Tiles.Get("lair"));
  EXPECT_FALSE(isMet());
  User.PvpData().IsPvpScheduled.SetValue(true);
  EXPECT_TRUE(isMet());
  Player.SetCounter("dice_roll_max", 3);
  EXPECT_FALSE(isMet()) << "the boss";
  // Puts the boss out of reach again, so that the fork alone makes the next check fail.
  Player.SetCounter("dice_roll_max", 2);
  graph.AddTile(next, plain);
  EXPECT_FALSE(isMet()) << "a fork";
}

TEST(ActionNames, NumberTheChanceCards) {
  EXPECT_EQ(ActionNameWrapper::GetActionIdOverrideChanceCard("cumulative_choice_chance_card_camp"),
            "ACTION_27_OVERRIDE_CHANCE_CARD");
  // A card that isn't known gives the number -1 instead of an error.
  EXPECT_EQ(ActionNameWrapper::GetActionIdOverrideChanceCard("joker"), "ACTION_-1_OVERRIDE_CHANCE_CARD");
}

}  // namespace

}  // namespace Zendrik::Shared
