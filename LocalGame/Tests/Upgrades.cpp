// The equipment of the game's own configuration, and what it does to fights.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Consts.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared;

struct Upgrades : testing::Test {
  Upgrades() {
    SetUpNewPlayer(User, 1, 1'700'000'000'000, "board+inventory");
    User.ActivateAll();
    User.GetCounter("supply").SetAmount(10'000'000);
  }
  ~Upgrades() override { User.DeactivateAll(); }

  bool Make(std::string_view id) { return Configuration->Actions.Get(id).Make(User).IsRight(); }
  bool Claim() { return Make("claim_equipment_collection_reward"); }
  void Raise(std::string_view item, int grade) {
    const EquipmentData& data = User.GetEquipment(item);
    while (data.GradeIndex.Value() < grade) ASSERT_TRUE(Make(data.Grade().UpgradeAction)) << item;
  }

  int WonOf(int fights) {
    int won = 0;
    for (int i = 0; i < fights; ++i) {
      const AwardResult result = Configuration->Tiles.Get("horde").StandReward->Award(User);
      ForEach<NpcCombatReward::Result>(
          *result, [&](const NpcCombatReward::Result& fight) { won += fight.CombatResult.AlliesSurvived(); });
    }
    return won;
  }

  const std::unique_ptr<Metadata> Configuration = LoadConfiguration();
  UserClientData User{*Configuration};
};

TEST_F(Upgrades, EachSetIsPaidOnceWhenItsLastItemArrives) {
  EXPECT_FALSE(Make("upgrade_hat_1"));
  Raise("equipment_hat", 3);
  EXPECT_FALSE(Make("upgrade_hat_2"));
  EXPECT_FALSE(Make("upgrade_hat_3")) << "without the power";

  for (const auto& [grade, keepsake] :
       {std::pair(3, "radio_fake_point"), std::pair(7, "dog_fake_point"), std::pair(12, "bike_fake_point")}) {
    for (const std::string_view item : Consts::ItemTypesCustomize::CustomizeItemTypes) {
      EXPECT_FALSE(Claim()) << item << grade;
      Raise(item, grade);
    }
    EXPECT_EQ(User.GetCounter(keepsake).Amount(), 0);
    EXPECT_TRUE(Claim());
    EXPECT_FALSE(Claim());
    EXPECT_EQ(User.GetCounter(keepsake).Amount(), 1);
  }
  EXPECT_EQ(User.GetStat("power").GetAmount(), 670);
  const Framework::StructuredLogger logger(Framework::LogLevel::Warning, [](const auto&) {});
  EXPECT_EQ(TryGetItemStatAmount(User, 12, "power", User.GetEquipment("equipment_hat"), logger), 114);
}

TEST_F(Upgrades, EachSetWinsMoreFightsWhichStillTakeTheirTime) {
  int wonBefore = 0;
  for (const int grade : {0, 3, 7, 12}) {
    for (const std::string_view item : Consts::ItemTypesCustomize::CustomizeItemTypes) Raise(item, grade);
    int won = 0;
    std::int64_t ticks = 0;
    constexpr int Fights = 200;
    for (int i = 0; i < Fights; ++i) {
      const AwardResult result = Configuration->Tiles.Get("horde").StandReward->Award(User);
      ForEach<NpcCombatReward::Result>(*result, [&](const NpcCombatReward::Result& fight) {
        won += fight.CombatResult.AlliesSurvived();
        ticks += fight.CombatResult.AllyCharacterResults[0].Events.back().Tick;
      });
    }
    EXPECT_GT(won, std::min(wonBefore, Fights - 1)) << grade;
    EXPECT_GT(ticks / Fights, 150) << grade;
    wonBefore = won;
  }
}

TEST_F(Upgrades, BasesAndTheirWeaponsWinMoreFightsThanTheyMakeHarder) {
  User.GetCounter("base_open").SetAmount(1);
  const auto wonOnEachPath = [&] {
    std::vector<int> won;
    for (const PathDescription& path : Configuration->Paths) {
      User.CurrentPath().SetPath(path);
      won.push_back(WonOf(1000));
    }
    return won;
  };
  const std::vector<int> before = wonOnEachPath();
  int made = 0;
  for (bool goesOn = true; std::exchange(goesOn, false);) {
    for (const ActionDescription& action : Configuration->Actions) {
      const std::string_view id = action.Id();
      const bool isStep = (id.starts_with("base_") || id.starts_with("weapon_")) && id.find("_step_") != id.npos;
      if (!(isStep || id.starts_with("go_to_base_")) || !Make(id)) continue;
      goesOn = ++made;
    }
  }
  ASSERT_GT(made, 120);
  const std::vector<int> after = wonOnEachPath();
  for (std::size_t path = 0; path < before.size(); ++path) EXPECT_GT(after[path], before[path]) << path;
}

}  // namespace
}  // namespace Zendrik::LocalGame
