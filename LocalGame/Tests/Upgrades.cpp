// The equipment of the game's own configuration.
#include <gmock/gmock.h>

#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Consts.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared;

// Buys equipment upgrades through the configured actions and checks what they cost and bring. The
// fixture gives the player a large supply, and the tests raise items grade by grade, claim the
// collection rewards and compare the supply before and after. Items are kept roughly level,
// because a higher upgrade can be refused for want of power.
struct Upgrades : testing::Test {
  Upgrades() {
    SetUpNewPlayer(User, 1, 1'700'000'000'000, "board+inventory");
    User.ActivateAll();
    User.GetCounter("supply").SetAmount(10'000'000);
  }
  ~Upgrades() override { User.DeactivateAll(); }

  bool Make(std::string_view id) { return Configuration->Actions.Get(id).Make(User).IsRight(); }
  bool Claim() { return Make("claim_equipment_collection_reward"); }
  // Follows the upgrade action of the current grade, read anew on each pass, and does nothing if
  // the grade is already reached. A failed assertion leaves only this helper, not the calling
  // test.
  void Raise(std::string_view item, int grade) {
    const EquipmentData& data = User.GetEquipment(item);
    while (data.GradeIndex.Value() < grade) ASSERT_TRUE(Make(data.Grade().UpgradeAction)) << item;
  }

  // Declared before User, which is built from it and must be destroyed first.
  const std::unique_ptr<Metadata> Configuration = LoadConfiguration();
  UserClientData User{*Configuration};
};

TEST_F(Upgrades, EachSetIsPaidOnceWhenItsLastItemArrives) {
  EXPECT_FALSE(Make("upgrade_hat_1"));
  Raise("equipment_hat", 3);
  EXPECT_FALSE(Make("upgrade_hat_2"));
  EXPECT_FALSE(Make("upgrade_hat_3")) << "without the power";

  for (const auto& [grade, prize] :
       {std::pair(3, 300), std::pair(7, 1'000), std::pair(12, 4'000), std::pair(18, 100'000)}) {
    for (const std::string_view item : Consts::ItemTypesCustomize::CustomizeItemTypes) {
      // Tried before each item is raised, so the claim is also refused when only the last one is
      // missing.
      EXPECT_FALSE(Claim()) << item << grade;
      Raise(item, grade);
    }
    // Read after the last upgrade is paid, so the difference is the prize alone, and the refused
    // second claim must add nothing.
    const std::int64_t before = User.GetCounter("supply").Amount();
    EXPECT_TRUE(Claim());
    EXPECT_FALSE(Claim());
    EXPECT_EQ(User.GetCounter("supply").Amount(), before + prize);
    // As whoever completed it while it was the last one.
    if (grade == 12)
      User.EquipmentCollection().Current.SetValue(&Configuration->EquipmentCollection.Get("collection_3"));
  }
  EXPECT_EQ(User.GetStat("power").GetAmount(), 970);
  const Framework::StructuredLogger logger(Framework::LogLevel::Warning, [](const auto&) {});
  EXPECT_EQ(TryGetItemStatAmount(User, 18, "power", User.GetEquipment("equipment_hat"), logger), 174);
}

TEST_F(Upgrades, NoStepIsAWallBehindTheOneBefore) {
  ICounterData& supply = User.GetCounter("supply");
  std::int64_t last = 0;
  for (int grade = 1; grade <= 18; ++grade) {
    const std::int64_t before = supply.Amount();
    Raise("equipment_hat", grade);
    const std::int64_t price = before - supply.Amount();
    // Whole-number form of a limit of 2.5 times the last price: after 100, a price of 250 passes
    // (500 against 500) and 251 fails. A grade that cost nothing sets no limit for the next.
    if (last > 0) EXPECT_LE(price * 2, last * 5) << grade;
    last = price;
    // Levels the other items outside the measured span, so their cost stays out of the hat's
    // price.
    for (const std::string_view item : Consts::ItemTypesCustomize::CustomizeItemTypes) Raise(item, grade);
  }
}

}  // namespace
}  // namespace Zendrik::LocalGame
