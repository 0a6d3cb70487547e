/*
 * Plays rewards against one small configuration and checks what they do to the player's buildings,
 * equipment, skins and stashes. The fixture gives each test a fresh player; a test awards rewards
 * written as JSON, then reads the outcome through requirements, observers, counters or the data
 * itself. Within a test the steps share that player, so later rows and expectations rest on what
 * earlier ones left behind.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Orvane.Framework/Logging/StructuredLogger.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BaseRewards.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentDescription.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Stashes/StashData.h"
#include "Orvane.Local.Shared/Stashes/StashRewards.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

// What a player builds, wears and stores: the base, equipment, the character's look and stashes.
namespace Zendrik::Shared {

namespace {

// Holds the player and the configuration from which the numbers in the tests follow. A building is
// listed with its group and then its grades, each with an action. The stat maps are keyed by such
// an action, so a grade with "empty" adds nothing. The building ruin has no grades, and the
// actions vanish and buy_out take a skin off although they run because it is being taken off.
struct Belongings : testing::Test {
  TestPlayer Player{R"({
    "counters": {"supply": {"default": {"max_value": 1000}}, "gems": "default", "share": "double",
                 "base_damage": {"default": {"default_value": 100}}},
    "randoms": {"mining": {}},
    "stashes": {"mine": {}},
    "actions": {"empty": {}, "up": {}, "take_off": {"reward": {"counter": ["gems", 1]}},
                "vanish": {"reward": [{"un_equip_skin": [false]}, {"counter_set": ["gems", 7]}]},
                "buy_out": {"price": {"counter": ["gems", {"requirement": [{"skin_is_not_empty": [false]}, 2, 1]}]},
                            "reward": {"un_equip_skin": [false]}},
                "forge": {"requirement": ["true", {"building_grade": ["tower", 1]}]}},
    "buildings": {
      "tent": [0, [["", "up"], ["", "up"], ["", "empty"]]], "knife": [0, [["", "up"], ["", "empty"]]],
      "well": [0, [["", "up"], ["", "empty"]]], "gate": [2, [["", "empty"]]], "wall": [1, [["", "up"], ["", "empty"]]],
      "tower": [0, [["", "up"], ["", "empty"]]], "axe": [0, [["", "forge"], ["", "empty"]]], "ruin": [0, []]},
    "builders": {"camp": {"buildings": ["tent", "gate", "well", "wall"]}, "fort": {"buildings": ["tower"]},
                 "equips_0": {"buildings": ["knife", "axe"]}},
    "equipment": {
      "hat": {"intervals": [[[["a", "up"], ["b", "empty"], ["c", "up"]], "rags"], [[], "rags"], [[["d", "up"], ["e", "up"]], "iron"]]},
      "equipment_weapon": {"intervals": [[[["", "up"]], "knife"], [[["", "up"]], "axe"]]}},
    "equipment_collection": {"rags": [["hat"]], "iron": [["hat"]], "gold": [["hat"]]},
    "stat_maps": {
      "equipment": [{"up": [{"damage": ["damage", 2.5]}]}], "weapon": [{"up": [{"damage": ["damage", 7]}]}],
      "builder": [{"up": [{"power": ["power", 1]}], "forge": [{"power": ["power", 10]}]}]},
    "skins": {"scout": ["empty", "take_off", -1], "nurse": ["empty", "take_off", 1],
              "ghost": ["empty", "vanish", -1], "robe": ["empty", "buy_out", -1]},
    "backpack_skins": {"sack": ["empty", "take_off"]}})"};
  // Refers into Player, so it has to stay declared after it: members are initialised in the order
  // of declaration.
  IUser& User = Player.User;

  // Returns the configuration's own object, so tests can compare its address with the pointers
  // that queries return.
  const BuilderDescription& Builder(std::string_view id) { return Player.Configuration.Builders.Get(id); }
  // Sets the last grade directly, without a reward: tent has three grades and gets index 2. A
  // building without grades would get -1, so ruin must not be passed.
  void Finish(std::initializer_list<const char*> buildings) {
    for (const char* id : buildings)
      User.GetBuilding(id).GradeIndex.SetValue(User.GetBuilding(id).Description.TotalGrades() - 1);
  }
};

// Each reward turns the requirement round, and an observer of that hears it if it has influences.
TEST_F(Belongings, RewardsTurnRequirements) {
  // The rows run in order on one player. For instance tent goes to 1, is stopped at 2 by the
  // second row, and falls to 0 before the third row raises it again. IsObserved is false where the
  // observer is expected to keep its old value although the requirement has turned.
  const struct {
    const char* Reward;
    const char* Requirement;
    bool IsMet;
    bool IsObserved = true;
  } steps[] = {
      {R"({"building_grade": ["tent", 1]})", R"({"building_grade": ["tent", 1]})", true},
      {R"({"building_grade": ["tent", 9]})", R"({"building_final_grade": ["tent"]})", true},
      {R"([{"building_grade": ["tent", -9]}, {"building_grade": ["tent", 4294967297]}])",
       R"({"not": [[{"building_grade": ["tent", 2]}]]})", true},
      {R"({"building_set_grade": ["tower", 1]})", R"({"builder_complete": ["fort"]})", true},
      {R"("set_current_builder_seen")", R"("current_builder_first_visit")", false},
      {R"({"equipment_grade": ["hat", 2]})", R"({"equipment_grade": ["hat", 2]})", true},
      {R"({"equipment_set_grade": ["hat", 9]})", R"({"equipment_final_grade": ["hat"]})", true},
      {R"({"equipment_grade": ["hat", -9]})", R"({"equipment_grade": ["hat", 1]})", false},
      {R"({"equipment_collection_index": ["hat"]})", R"("equipment_collection_completed")", true, false},
      {R"("equipment_collection_claimed")", R"("equipment_reward_is_claimed")", true, false},
      {R"("equipment_collection_move_next")", R"("equipment_reward_is_claimed")", false},
      {R"("equipment_collection_claimed")", R"("equipment_collection_completed")", false, false},
      {R"({"equip_skin": ["sack", true]})", R"({"skin_is_not_empty": [true]})", true, false},
      {R"({"equip_skin": ["nurse"]})", R"({"skin_is_not_empty": [false]})", true, false},
      {R"({"un_equip_skin": [true]})", R"({"skin_is_not_empty": [true]})", false, false},
      {R"(["change_gender", "change_gender"])", R"("is_male")", true, false},
  };
  // Without a current builder and a current collection the rewards "set_current_builder_seen" and
  // "equipment_collection_move_next" fail with an error.
  Player.Award(R"({"set_current_builder": ["camp"]})");
  User.EquipmentCollection().Current.SetValue(&Player.Configuration.EquipmentCollection.Get("rags"));
  for (const auto& step : steps) {
    SCOPED_TRACE(step.Reward);
    const auto observer = Player.Keep<RequirementPointer>(step.Requirement).Observe(User);
    observer->Activate();
    // The requirement must start out opposite to the expected result, or the row would pass
    // without the reward doing anything.
    EXPECT_NE(observer->Value(), step.IsMet);
    Player.Award(step.Reward);
    EXPECT_EQ(Player.IsMet(step.Requirement), step.IsMet);
    EXPECT_EQ(observer->Value() == step.IsMet, step.IsObserved);
  }
  // The third row added 4294967297, which is 2^32 + 1, and it counted as 1 on top of grade 0.
  EXPECT_EQ(User.GetBuilding("tent").GradeIndex.Value(), 1);
  // The flag true asks about backpack skins: sack is one, while scout is listed under the ordinary
  // skins.
  EXPECT_TRUE(Player.IsMet(R"({"skin_exist": ["sack", true]})"));
  EXPECT_FALSE(Player.IsMet(R"({"skin_exist": ["scout", true]})"));
}

TEST_F(Belongings, WhatIsMissingIsAnErrorThatChangesNothing) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"building_grade": ["ruin", 1]})", "'ruin' has no grades"},
      {R"({"building_grade": ["moat", 1]})", "has not BuildingDescription with id 'moat'"},
      {R"({"equipment_collection_index": ["cap"]})", "has not EquipmentDescription with id 'cap'"},
      {R"("set_current_builder_seen")", "The player has no current builder"},
      {R"("equipment_collection_move_next")", "The player has no current equipment collection"},
      {R"({"collection_npcs_all": [0, 1]})", "CollectionNpcsAllReward: loop overflow reached"},
      {R"({"stash_reward": ["mine", "reset_damaged_builder"]})", "A stash has no \"raid_my_base_damages\""},
  };
  // One image serves for all cases, so a change left behind by a single failing reward shows up in
  // the difference.
  const Framework::Bytes before = Player.Image();
  for (const auto& [reward, error] : cases) EXPECT_EQ(ErrorOf([&] { Player.Award(reward); }), error);
  EXPECT_EQ(DifferenceOf(before, Player.User), "");

  // Setting a grade doesn't check it against the building: 7 is stored although tent has only
  // grades 0 to 2, and the error comes when the grade is read.
  Player.Award(R"({"building_set_grade": ["tent", 7]})");
  EXPECT_EQ(ErrorOf([&] { User.GetBuilding("tent").Grade(); }), "The building 'tent' has no grade 7");
}

TEST_F(Belongings, RaidsShowOnTheGroupCompletedLast) {
  // Names the builder and the group that the next raid would hit, for example "camp 0", or "none"
  // if there is nothing to hit.
  const auto next = [&] {
    const auto hit = TryGetBuildingDataForDamage(User);
    return hit ? hit->Builder->Id() + " " + std::to_string(hit->Group) : "none";
  };
  // Leaving fort for camp doesn't make fort the last completed builder, because its tower isn't at
  // the last grade yet.
  Player.Award(R"([{"set_current_builder": ["fort"]}, {"set_current_builder": ["camp"]}])");
  EXPECT_EQ(User.LastCompletedBuilder().Value(), nullptr);
  Finish({"tent"});
  // Group 0 of camp consists of tent and well, so tent alone doesn't complete it.
  EXPECT_EQ(next(), "none");
  Finish({"well"});
  EXPECT_EQ(next(), "camp 0");  // group 2 is complete too, but not group 1
  Finish({"wall"});
  Player.Award(R"({"set_current_builder": ["fort"]})");
  // The groups of camp are now complete up to 2. The player has moved on to fort, which has no
  // complete group, so raids still go to camp.
  EXPECT_EQ(next(), "camp 2");

  // Six hits on the first chest break it fully and leave the other three whole. Damage to group 0
  // also brings the target back from "camp 2" to the group that was hit.
  for (int hit = 0; hit < 6; ++hit)
    User.RaidChestsDamage().Damage(&Builder("camp"), 0, RaidChestDescription::Enum().First, UserInfoData());
  EXPECT_EQ(next(), "camp 0");
  EXPECT_EQ(User.RaidChestsDamage().CompletelyBrokenChests(), (std::vector{true, false, false, false}));
  // The first chest stands for well, so tent stays whole although it is in the same group. The
  // building ruin is left out since it has no grade to look at.
  for (const auto& [description, building] : User.Buildings()) {
    if (description.Id() != "ruin")
      EXPECT_EQ(IsDamaged(building, User), description.Id() == "well") << description.Id();
  }

  EXPECT_FALSE(Player.IsMet(R"("builder_full_damaged")"));
  // A damage of 5 on each chest is enough for the builder to count as fully damaged.
  for (const auto& [description, chest] : User.RaidChestsDamage().Chests) chest.DamageAmount.SetValue(5);
  EXPECT_TRUE(Player.IsMet(R"("builder_full_damaged")"));
  EXPECT_TRUE(HasBrokeBuilding(User));
  // The reset at the end has no effect while chest 3 is still broken: the target stays "camp 0"
  // and the builder stays damaged until that chest is repaired as well.
  Player.Award(
      R"([{"builder_repair": ["0"]}, {"builder_repair": ["1"]}, {"builder_repair": ["2"]}, "reset_damaged_builder"])");
  EXPECT_EQ(next(), "camp 0");
  EXPECT_TRUE(Player.IsMet(R"("builder_damaged")"));
  EXPECT_FALSE(HasBrokeBuilding(User)) << "the group has no building for the chest that is left";
  Player.Award(R"({"builder_repair": ["3"]})");
  EXPECT_FALSE(Player.IsMet(R"("builder_damaged")"));
}

TEST_F(Belongings, RoundsGoOnWhileThePointsReachAndAddUp) {
  // The gems start at 0 and grow by 1 a round, so rounds run at 0, 1 and 2 and stop at 3. Three
  // rounds with 5 supply each make 15. If the points never grew, as with the constant 0 in the
  // error cases above, the loop would end in an overflow error.
  const AwardResult result =
      Player.Award(R"({"collection_npcs_all": ["gems", 2, [{"counter": ["gems", 1]}, {"counter": ["supply", 5]}]]})");
  EXPECT_EQ(Player.Counter("supply"), 15);
  // The result carries the sum over the rounds, not the 5 of the last one.
  EXPECT_EQ(*dynamic_cast<const CollectionNpcsAllReward::Result&>(*result).CounterAmounts.Find("supply"), 15);
}

TEST_F(Belongings, GradesRunAcrossTheIntervals) {
  const EquipmentDescription& hat = Player.Configuration.Equipment.Get("hat");
  // A negative grade is read as the first one, while a grade past the end is an error.
  EXPECT_EQ(hat.GetGrade(-2).Id, "a");
  EXPECT_EQ(hat.GetGrade(3).Id, "d");
  // Grades 0 to 2 lie in the first interval and the second is empty, so grade 3 is the first of
  // the interval with index 2. Grade 5 is past the end and gives 3, the number of intervals.
  EXPECT_EQ(hat.GetIntervalIndex(3), 2);
  EXPECT_EQ(hat.GetIntervalIndex(5), 3);
  EXPECT_EQ(ErrorOf([&] { hat.GetGrade(5); }), "Not found grade 5, intervals count: 3, total grades: 5");
  EXPECT_EQ(hat.TryGetNextIntervalGradeIndex(0), 1);
  EXPECT_EQ(hat.TryGetNextIntervalGradeIndex(4), std::nullopt);
  // Intervals 0 and 1 both belong to rags, so the next different collection is iron at interval 2.
  EXPECT_EQ(hat.TryGetNextUniqueCollectionIndex(0), 2);
  EXPECT_EQ(hat.TryGetNextUniqueCollectionIndex(5), std::nullopt);
}

TEST_F(Belongings, StatsOfEquipmentAddUpItsUpgrades) {
  // An event that reaches this logger fails the test, so the cases without an amount must give
  // nullopt without a warning.
  const Framework::StructuredLogger logger(Framework::LogLevel::Warning,
                                           [](const auto& event) { ADD_FAILURE() << event.Text; });
  // Index 3 of the hat takes in a, c and d with 2.5 each, and 7.5 is cut to 7. For the weapon,
  // damage starts from the 100 of base_damage and gains 7 a grade, so two grades give 114. Its
  // power adds 1 for knife and 10 for axe, which makes 11.
  const struct {
    const char* Item;
    const char* Stat;
    int Index;
    std::optional<std::int64_t> Amount;
  } cases[] = {
      {"hat", "damage", 0, 0},
      {"hat", "damage", 3, 7},  // the second grade adds nothing and doesn't count
      {"hat", "damage", 5, std::nullopt},
      {"hat", "health", 1, std::nullopt},
      {"equipment_weapon", "damage", 0, 100},
      {"equipment_weapon", "damage", 2, 114},  // past the last grade
      {"equipment_weapon", "power", 0, 1},
      {"equipment_weapon", "power", 1, 11},  // the last building
  };
  for (const auto& test : cases) {
    EXPECT_EQ(TryGetItemStatAmount(User, test.Index, test.Stat, User.GetEquipment(test.Item), logger), test.Amount)
        << test.Item << " " << test.Stat << " " << test.Index;
  }
  // The weapon has two buildings, knife at 0 and axe at 1, so 2 is out of range.
  EXPECT_THROW(TryGetBuildingIndex(User, 2), Framework::IndexError);
}

TEST_F(Belongings, TheWeaponWaitsForTheBase) {
  // The action of knife has no requirement. That of axe asks for grade 1 of tower, and tower
  // belongs to fort.
  EXPECT_EQ(TryGetRequirementBuilder(User, 0), nullptr);
  EXPECT_EQ(TryGetRequirementBuilder(User, 1), &Builder("fort"));
  Finish({"knife"});
  // With knife finished axe is next, but it isn't offered until tower has grade 1. One observer is
  // there to wait for that.
  EXPECT_EQ(TryGetEquipData(User), nullptr);
  EXPECT_EQ(GetEquipDataObservers(User).size(), 1u);
  Finish({"tower"});
  EXPECT_EQ(TryGetEquipData(User), &User.GetBuilding("axe"));

  std::string listed;
  // Buildings are expected group by group, in the order in which camp first names the groups: tent
  // and well, then gate, then wall. The star marks the weapon's building that is slipped in among
  // them.
  for (const auto& [building, isEquip] : GetBuildingsAndEquips(User, Builder("camp")))
    listed += building->Id() + (isEquip ? "* " : " ");
  EXPECT_EQ(listed, "tent knife* well gate wall ");
}

TEST_F(Belongings, TheActionThatTakesASkinOffIsNotSentByItself) {
  int sent = 0;
  const Framework::Listener listener(Player.Configuration.Actions.Get("take_off").OnCheckedBeforeMake,
                                     [&](const ActionDescription&, IUser&) { ++sent; });
  const std::int64_t before = Player.Counter("gems");
  // Putting on scout takes nurse off, which grants the gem of take_off without raising the event
  // that is being counted.
  Player.Award(R"([{"equip_skin": ["nurse"]}, {"equip_skin": ["scout"]}])");
  EXPECT_EQ(Player.Counter("gems"), before + 1);
  EXPECT_EQ(sent, 0);
}

TEST_F(Belongings, ASkinComesOffOnceEvenIfItsActionTakesItOffAgain) {
  Player.SetCounter("gems", 150);
  // The price of buy_out is 2 while a skin is worn and 1 otherwise. From 150 it must leave 148:
  // the price is taken once, with robe still on, although the action's reward takes the skin off
  // again. For ghost, the action sets the gems to 7 whatever they were.
  for (const auto& [skin, gems] : {std::pair("robe", 148), std::pair("ghost", 7)}) {
    Player.Award(fmt::format(R"([{{"equip_skin": ["{}"]}}, {{"un_equip_skin": [false]}}])", skin));
    EXPECT_TRUE(User.Customization().SelectedSkin.IsEmpty()) << skin;
    EXPECT_EQ(Player.Counter("gems"), gems) << skin;
  }
}

TEST_F(Belongings, ASkinDecidesWhoseHairAndBeardChange) {
  const CharacterCustomizeData& look = User.Customization();
  // The first styles are set without a skin and are the player's own; those after nurse go to the
  // look that this skin brings.
  Player.Award(
      R"([{"change_hair_style": [3]}, {"change_beard_style": [2]}, {"change_skin_color": [1]}, {"change_hair_color": [4]},
                   {"equip_skin": ["nurse"]}, {"change_hair_style": [5]}, {"change_beard_style": [6]}])");
  EXPECT_EQ(look.GetGender(), GenderType::Female);
  EXPECT_EQ(look.HairStyleIndex(), 5);
  // Under nurse the beard reads 0 in spite of the 6 just asked for, and the 2 set earlier comes
  // back once scout is on.
  EXPECT_EQ(look.BeardStyleIndex(), 0);
  EXPECT_EQ(Player.Counter("gems"), 0);

  Player.Award(R"({"equip_skin": ["scout"]})");
  EXPECT_EQ(Player.Counter("gems"), 1) << "the action for taking off the other";
  EXPECT_EQ(look.HairStyleIndex(), 3);
  EXPECT_EQ(look.BeardStyleIndex(), 2);
  EXPECT_EQ(look.SkinColorIndex.Value(), 1);
  EXPECT_EQ(look.HairColorIndex.Value(), 4);
}

TEST_F(Belongings, AStashHasCountersOfItsOwn) {
  // Own and Stashed are the supply of the player and of the stash after each row. Supply holds at
  // most 1000, so 40 times 100 is stored as 1000, and claiming that on top of 40 gives 1000 as
  // well. The limited reward can also lower a counter, from 1000 to 95; after that 95 + 10 stops
  // at 100.
  const struct {
    const char* Reward;
    int Own, Stashed;
  } steps[] = {
      {R"({"stash_reward": ["mine", {"counter": ["supply", 40]}]})", 0, 40},
      {R"({"claim_stash_reward": ["mine"]})", 40, 0},
      {R"({"sync_stash_counters": ["mine", ["gems", "supply"]]})", 40, 40},
      {R"({"set_stash_counter_from_user": ["mine", "supply", {"mul": ["supply", 100]}]})", 40, 1000},
      {R"({"claim_stash_reward": ["mine"]})", 1000, 0},
      {R"({"limited_counter_reward": ["supply", 10, 95]})", 95, 0},
      {R"({"limited_counter_reward": ["supply", 10, 100]})", 100, 0},
      // These two don't draw, so the next two get 0.146 and 0.638 from the player's stream.
      {R"({"afk_generate_item_reward": ["mining", 1.5, {"counter": ["supply", 1]}]})", 100, 0},
      {R"({"afk_generate_item_reward": ["mining", 0, {"counter": ["supply", 1]}]})", 100, 0},
      {R"({"stash_reward": ["mine", {"afk_generate_item_reward": ["mining", 0.15, {"counter": ["supply", 1]}]}]})", 100,
       1},
      {R"({"afk_generate_item_reward": ["mining", 0.6, {"counter": ["supply", 1]}]})", 100, 1},
  };
  // In the last two rows the draw of 0.146 is below 0.15 and the stash gets 1, while 0.638 is not
  // below 0.6 and the player gets nothing.
  for (const auto& step : steps) {
    SCOPED_TRACE(step.Reward);
    Player.Award(step.Reward);
    EXPECT_EQ(Player.Counter("supply"), step.Own);
    EXPECT_EQ(User.GetStash("mine").GetCounter("supply").Amount(), step.Stashed);
  }
  // The result still has the claimed amount, although claiming empties the stash.
  const AwardResult claimed = Player.Award(R"({"claim_stash_reward": ["mine"]})");
  EXPECT_EQ(dynamic_cast<const ClaimStashReward::Result&>(*claimed).Supply->Amount(), 1);

  // The limit of 10 applies to whole units: 2.75 has room for 8 of the 100, and the fraction
  // stays, which makes 10.75.
  Player.Award(R"([{"counter_set": ["share", 2.75]}, {"limited_counter_reward": ["share", 100, 10]}])");
  EXPECT_EQ(User.GetCounter("share").DoubleAmount(), 10.75);
}

}  // namespace

}  // namespace Zendrik::Shared
