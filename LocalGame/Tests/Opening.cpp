// What opens when, in the game's own configuration.
#include <gmock/gmock.h>

#include <set>
#include <utility>

#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "LocalGame/RandomMoves.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared;

// Asks the game's own configuration when its offers, its store and its quests become available.
// The fixture holds the rules and one player. The tests put counters and the clock where they need
// them, make moves through the configuration's actions, and look whether an offer's requirement is
// met or a feature is open. StartOn activates the player and the destructor deactivates it, so a
// test that sets up the same player again deactivates it in between. Times are in milliseconds.
constexpr std::int64_t Hour = 3'600'000, Day = 24 * Hour;

struct Opening : testing::Test {
  // At the beginning of a day that is the supply tower's when `day` is 1, and nobody's when it is 0.
  void StartOn(int day) {
    SetUpNewPlayer(User, 1, (19'677 + day) * Day, "store_1");
    User.ActivateAll();
  }
  ~Opening() override { User.DeactivateAll(); }

  bool IsOffered(std::string_view offer) { return User.Metadata().Offers.Get(offer).Requirement->IsMet(User); }
  // Walks the whole roll, up to the first step that is refused, so that the next roll isn't held
  // up by this one. A failed ASSERT leaves only this helper, and the test goes on after it.
  void RollWith(std::int64_t energy) {
    User.GetCounter("energy").SetAmount(energy);
    ASSERT_TRUE(User.Metadata().Actions.Get("dice_roll").Make(User).IsRight());
    while (User.Metadata().Actions.Get("make_step").Make(User).IsRight()) continue;
  }

  // Has to stand before `User`, which is built on these rules: members are built in this order and
  // destroyed in the reverse one.
  std::unique_ptr<Metadata> Rules = LoadConfiguration();
  UserClientData User{*Rules};
};

TEST_F(Opening, TheEnergySaleComesToWhoeverRunsShortAndStaysToItsEnd) {
  StartOn(0);
  User.GetCounter("rolls_made").SetAmount(200);
  RollWith(50);
  EXPECT_FALSE(IsOffered("flash_pack"));
  RollWith(2);
  EXPECT_TRUE(IsOffered("flash_pack"));
  // Plenty of energy again: what began the sale needn't last for the sale to go on.
  RollWith(300);
  EXPECT_TRUE(IsOffered("flash_pack"));
  // The hours add up, so the sale is looked for 6 and 8 hours after it began. It must be over, and
  // must not come back by itself.
  for (const int hours : {6, 2}) {
    User.Time().CurrentTime.SetValue(User.Time().Now() + hours * Hour);
    EXPECT_FALSE(IsOffered("flash_pack")) << hours;
  }
}

TEST_F(Opening, TheSupplyTowerKeepsTheEnergySaleFromBeginningButNotFromGoingOn) {
  StartOn(1);
  User.GetCounter("rolls_made").SetAmount(218);
  RollWith(2);
  RollWith(300);
  EXPECT_TRUE(IsOffered("supply_tower_0"));
  EXPECT_TRUE(IsOffered("flash_pack"));
  User.Time().CurrentTime.SetValue(User.Time().Now() + 8 * Hour);
  // Eight hours on it is still the tower's day. Running short again, which began the sale in the
  // test before, must not do so now.
  RollWith(2);
  EXPECT_FALSE(IsOffered("flash_pack"));
}

TEST_F(Opening, TheBuildersBundleIsSoldWhileThereIsSomethingToBuild) {
  StartOn(0);
  constexpr int Upgrades = 7 * 15 + 4 * 5;  // of the seven stages and the four weapons
  // With 124 of the 125 upgrades made there is one left to sell the bundle for.
  User.GetCounter("buildings_upgraded").SetAmount(Upgrades - 1);
  EXPECT_TRUE(IsOffered("builder_bundle"));
  User.GetCounter("buildings_upgraded").SetAmount(Upgrades);
  EXPECT_FALSE(IsOffered("builder_bundle"));
}

TEST_F(Opening, WhoeverRollsOnceADayIsWelcomedBackOnlyAfterTwoDaysAway) {
  StartOn(0);
  const auto make = [&](std::string_view id) { return User.Metadata().Actions.Get(id).Make(User).IsRight(); };
  // Makes what the client makes as the game starts, in the same order.
  const auto isWelcomedAfter = [&](int hours) {
    User.Time().CurrentTime.SetValue(User.Time().Now() + hours * Hour);
    // Only this result is kept. The two actions after it may be refused without failing the test,
    // but they have to follow, since the next call judges the absence by what this visit has left
    // behind.
    const bool isWelcomed = make("give_welcome_back");
    make("forget_visit");
    make("note_visit");
    return isWelcomed;
  };
  for (int day = 0; day < 5; ++day) {
    EXPECT_FALSE(isWelcomedAfter(24)) << day;
    RollWith(50);
  }
  // 47 and 48 hours enclose the limit. Each absence is counted on from the clock's last position,
  // not from the start of the test.
  EXPECT_FALSE(isWelcomedAfter(47));
  RollWith(50);
  EXPECT_TRUE(isWelcomedAfter(48));
}

// Their locks say so.
TEST_F(Opening, StoreAndQuestsOpenInTurnAFewRollsAfterTheFirstBoss) {
  for (const int rolls : {21, 25, 40}) {
    SCOPED_TRACE(rolls);
    UserClientData player(*Rules);
    SetUpNewPlayer(player, 1, 19'677 * Day, "tutor_step_65");
    player.ActivateAll();
    RandomMoves moves(1);
    const auto rollUntilOpen = [&](std::string_view feature) {
      while (!IsFeatureOpen(player, feature)) {
        player.GetCounter("energy").SetAmount(50);
        // Holds the count still until the menu opens, so that the boss comes at the chosen number
        // of rolls. From then on the game counts by itself, and the differences below are rolls
        // really made.
        if (!IsFeatureOpen(player, "menu")) player.GetCounter("rolls_made").SetAmount(rolls);
        moves.Choose(player)->Make(player);
      }
      return player.GetCounter("rolls_made").Amount();
    };
    // The three run from left to right and go on with the same game. A feature that opened
    // together with the one before would give a difference of 0 and fail.
    const std::int64_t boss = rollUntilOpen("menu"), store = rollUntilOpen("store"), quests = rollUntilOpen("quests");
    EXPECT_THAT(store - boss, testing::AllOf(testing::Ge(2), testing::Le(5)));
    EXPECT_THAT(quests - store, testing::AllOf(testing::Ge(2), testing::Le(5)));
    player.DeactivateAll();
  }
}

// Nobody is to pay as much for less, and to see the pack afterwards.
TEST_F(Opening, TheStarterPackLiesInTheStoreFromItsFirstMoment) {
  SetUpNewPlayer(User, 1, 19'677 * Day, "main_1");
  User.ActivateAll();
  RandomMoves moves(1);
  while (User.GetCounter("store_open").Amount() == 0) {
    // Checked before each move, so the pack can't have shown itself for a moment while the store
    // was closed.
    ASSERT_FALSE(IsOffered("starter_pack"));
    User.GetCounter("energy").SetAmount(50);
    ASSERT_TRUE(moves.Choose(User)->Make(User).IsRight());
  }
  EXPECT_TRUE(IsOffered("starter_pack"));
  // A requirement that is met isn't enough: the store also has to list the pack among its banners.
  EXPECT_THAT(User.Metadata().Stores.Get("default").Banners, testing::Contains("starter_pack"));
}

TEST_F(Opening, TheStarterPackIsThereForADayAndOnlyForABeginner) {
  for (const int rolls : {30, 100}) {
    User.DeactivateAll();
    StartOn(0);
    User.GetCounter("starter_pack_start").SetAmount(0);
    User.GetCounter("rolls_made").SetAmount(rolls);
    RollWith(50);
    // 90 only tells the two rounds apart, 30 rolls from 100. The exact limit isn't tested here.
    EXPECT_EQ(IsOffered("starter_pack"), rolls < 90);
    User.Time().CurrentTime.SetValue(User.Time().Now() + 23 * Hour);
    RollWith(50);
    EXPECT_EQ(IsOffered("starter_pack"), rolls < 90);
    // 23 and 2 hours make 25, one more than the day that the pack lasts.
    User.Time().CurrentTime.SetValue(User.Time().Now() + 2 * Hour);
    RollWith(50);
    EXPECT_FALSE(IsOffered("starter_pack"));
  }
}

TEST_F(Opening, WhoeverBoughtTheStarterPackBeforeItHadADayIsNotOfferedItAgain) {
  for (const bool isBought : {true, false}) {
    StartOn(0);
    // The counters and the purchase are set while the player is inactive, so that activation finds
    // them already in place.
    User.DeactivateAll();
    User.GetCounter("starter_pack_start").SetAmount(0);
    User.GetCounter("rolls_made").SetAmount(50);
    User.GetOffer("starter_pack").BoughtAmount.SetValue(isBought);
    User.ActivateAll();
    User.Time().CurrentTime.SetValue(User.Time().Now() + Hour);
    RollWith(50);
    // The round without a purchase shows that it is the purchase, not the hour gone by, that takes
    // the pack away.
    EXPECT_EQ(IsOffered("starter_pack"), !isBought);
    User.DeactivateAll();
  }
}

// All that are new come up in a row when the board does.
TEST_F(Opening, OffersBeginWithRollsInBetween) {
  for (const bool areDueSoon : {true, false}) {
    for (const int day : {0, 1, 2}) {
      User.DeactivateAll();
      StartOn(day);
      User.GetCounter("all_offers_due").SetAmount(areDueSoon);
      User.GetCounter("starter_pack_start").SetAmount(User.Time().Now());
      std::set<std::string_view> begun;
      // `last` starts at -7 so that an offer may begin with the very first roll: 1 - (-7) is 8.
      // Two that begin with the same roll give 0 for the second and fail.
      for (std::int64_t rolls = 1, last = -7; rolls <= 250; ++rolls) {
        User.GetCounter("rolls_made").SetAmount(rolls);
        for (const char* offer : {"starter_pack", "treasure_trail_0", "flash_pack", "supply_tower_0", "convoy_pack"}) {
          // Only the first appearance of an offer counts. One that goes and comes back isn't held
          // to the distance.
          if (!IsOffered(offer) || !begun.insert(offer).second) continue;
          EXPECT_GE(rolls - std::exchange(last, rolls), 7) << offer;
        }
      }
      // If fewer than two offers began, there would be no distance to check.
      EXPECT_GE(begun.size(), 2u) << day;
    }
  }
}

}  // namespace
}  // namespace Zendrik::LocalGame
