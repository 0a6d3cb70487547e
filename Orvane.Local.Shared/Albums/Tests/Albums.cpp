/*
 * Tests card rewards, requirements, exchanges, packs and the card index against one small
 * configuration. Most tests set the copies with Hold, run a reward written as JSON or call a
 * description directly, and compare all four counts through Held, so a change to a card that
 * should be left alone fails too. Several numbers are chosen so that just one rule can explain the
 * result; changing a price, a ticket count or a list in the fixture therefore means working out
 * the expectations again.
 */
#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/CollectionItemsPackReward.h"
#include "Orvane.Local.Shared/Albums/CollectionsService.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Users/IUser.h"
namespace Zendrik::Shared {

namespace {

// The rope is in both camp and trail, for the cases about shared cards. The map is the one Rare
// card. The leaf has no converter, and its collection and album stay closed until the autumn
// counter is above 0.
struct Albums : testing::Test {
  TestPlayer Player{R"({
    "counters": {"supply": "default", "points": "default", "autumn": "default"},
    "randoms": {"collection_items": {}},
    "collection_items": {
      "rope": {"exchange_points": 4, "converter": "scrap", "count_at_basket": 2},
      "lamp": {"exchange_points": 4, "converter": "scrap", "count_at_basket": 2},
      "map": {"converter": "scrap", "rarity": "Rare", "count_at_basket": 1},
      "leaf": {"exchange_points": 100, "count_at_basket": 1}},
    "collections": {
      "camp": {"items": ["rope", "lamp"]},
      "trail": {"items": ["map", "rope"]},
      "woods": {"items": ["leaf"], "requirement": {"amount": ["greater", "autumn", 0]}}},
    "collection_albums": {
      "summer": {"collections": ["camp", "trail"]},
      "autumn": {"collections": ["woods"], "requirement": {"amount": ["greater", "autumn", 0]}}},
    "collection_items_converters": {"scrap": {"reward": {"counter": ["supply", 10]}}},
    "collections_exchangers": {"trader": {"collections": ["camp"], "exchange_points_counter": "points", "grades": [
      {"points": 10, "reward": {"counter": ["supply", 1]}}, {"points": 0, "requirement": "false"}]}},
    "collection_items_baskets": {
      "usual": {"items_count_for_rarity": {"Common": 3, "Rare": 1}}, "bare": {"items_count_for_rarity": {}}},
    "collection_items_packs": {
      "single": {"basket": "usual", "random_items_count": 1},
      "common": {"guaranteed_items_count": {"Common": 1, "Epic": 0}},
      "new": {"guaranteed_unique_items_count": 1},
      "some": {"basket": "usual", "random_items_count": {"range": ["collection_items", 2, 5, true]}},
      "all": {"guaranteed_unique_items_count": 1, "guaranteed_items_count": {"Common": 1}},
      "epic": {"guaranteed_unique_items_count": 1, "guaranteed_items_count": {"Epic": 1}},
      "too_many": {"guaranteed_unique_items_count": 4},
      "bare": {"basket": "bare", "random_items_count": 1},
      "huge": {"basket": "usual", "random_items_count": 4294967297}}})"};

  using Copies = std::vector<int>;  // of rope, lamp, map and leaf
  // Goes by card index, so the numbers must follow the order of collection_items in the
  // configuration, with one for each card.
  void Hold(const Copies& copies) {
    for (const auto& [card, data] : Player.User.CollectionItems())
      data.Collected.SetValue(copies[static_cast<std::size_t>(card.Index())]);
  }
  Copies Held() {
    Copies copies;
    for (const auto& [card, data] : Player.User.CollectionItems()) copies.push_back(data.Collected.Value());
    return copies;
  }
  AwardResult Open(const std::string& pack) { return Player.Award(R"({"collection_items_pack": [")" + pack + "\"]}"); }
};

// The counts stop at both ends: MaxInt - 1 plus 2 gives MaxInt, and discarding 2 of a single lamp
// gives 0. In the draw of 9, camp and trail offer four entries, the rope twice, so with 2 copies a
// draw the rope ends at 4 and the lamp and map at 2.
TEST_F(Albums, RewardsChangeTheCopies) {
  const struct {
    const char* Reward;
    Copies Before, After;
    int Supply;
  } cases[] = {
      {R"({"collection_item": ["lamp", 3]})", {0, 1, 0, 0}, {0, 4, 0, 0}, 0},
      {R"({"collection_item": ["lamp", 2]})", {0, MaxInt - 1, 0, 0}, {0, MaxInt, 0, 0}, 0},
      {R"({"discard_collection_items": ["camp", 2]})", {3, 1, 5, 0}, {1, 0, 5, 0}, 0},
      {R"({"reset_collection": ["trail"]})", {3, 1, 5, 1}, {0, 1, 0, 1}, 0},
      {R"({"reset_album": ["summer"]})", {3, 1, 5, 1}, {0, 0, 0, 1}, 0},
      {R"({"convert_album_duplicates": ["summer"]})", {3, 1, 0, 4}, {1, 1, 0, 4}, 20},
      {R"({"convert_collection_item_duplicate": ["rope"]})", {3, 0, 0, 0}, {2, 0, 0, 0}, 10},
      {R"({"convert_collection_item_duplicate": ["rope"]})", {1, 0, 0, 0}, {1, 0, 0, 0}, 0},
      // It runs out of cards; the rope is in two collections, and the woods are closed.
      {R"({"collection_items": ["collection_items", ["camp", "trail", "woods"], 9, 2]})",
       {0, 0, 0, 0},
       {4, 2, 2, 0},
       0},
      {R"({"collection_items_pack": ["new"]})", {1, 0, 1, 0}, {1, 1, 1, 0}, 0},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.Reward);
    Hold(test.Before);
    Player.SetCounter("supply", 0);
    const AwardResult result = Player.Award(test.Reward);
    EXPECT_EQ(Held(), test.After);
    EXPECT_EQ(Player.Counter("supply"), test.Supply);
    // One conversion pays 10 supply, so a supply of 20 must come from two separate counter
    // results, and a supply of 0 from none.
    EXPECT_EQ(std::ssize(GetOfType<ICounterAwardResult>(*result)), test.Supply / 10);
  }
}

TEST_F(Albums, OnlyTheResetOfAnAlbumTakesBackAClaim) {
  const char* claimed = R"({"collection_claimed": ["camp"]})";
  // The claim comes before the reset in the same list, so the check below shows that resetting a
  // collection leaves its claim alone.
  Player.Award(R"([{"collection_claim": ["camp"]}, {"reset_collection": ["camp"]}])");
  EXPECT_TRUE(Player.IsMet(claimed));
  Player.Award(R"({"reset_album": ["summer"]})");
  EXPECT_FALSE(Player.IsMet(claimed));

  // The comparison is strict: three copies are more than 2 but not more than 3.
  Hold({3, 0, 0, 0});
  EXPECT_TRUE(Player.IsMet(R"({"collection_item": ["rope", 2]})"));
  EXPECT_FALSE(Player.IsMet(R"({"collection_item": ["rope", 3]})"));
}

// The first grade costs 10 and a rope is worth 4. With 3 points, 7 remain due and two ropes cover
// them. With 1 point, two ropes make 9, which is too few. The lamp with 9 points would make 13, so
// it is refused only because it is the single copy. The leaf has a spare and is worth 100, so only
// its collection rules it out.
TEST_F(Albums, AnExchangeSpendsPointsAndThenOnlySpareCards) {
  const struct {
    const char* What;
    int Points, Grade;
    std::vector<std::string> Given;
    bool IsMade;
    int PointsLeft;
    Copies After;
  } cases[] = {
      {"points alone", 12, 0, {"rope"}, true, 2, {4, 1, 0, 2}},
      {"the third copy is not needed", 3, 0, {"rope", "rope", "rope"}, true, 0, {2, 1, 0, 2}},
      {"too few points", 1, 0, {"rope", "rope"}, false, 1, {4, 1, 0, 2}},
      {"more copies than are spare", 0, 0, {"rope", "rope", "rope", "rope"}, false, 0, {4, 1, 0, 2}},
      {"the only copy", 9, 0, {"lamp"}, false, 9, {4, 1, 0, 2}},
      {"of another collection", 0, 0, {"leaf"}, false, 0, {4, 1, 0, 2}},
      {"the grade's requirement", 50, 1, {}, false, 50, {4, 1, 0, 2}},
      {"no such grade", 50, 2, {}, false, 50, {4, 1, 0, 2}},
      {"a negative grade", 50, -1, {}, false, 50, {4, 1, 0, 2}},
  };
  const CollectionsExchangerDescription& trader = Player.Configuration.CollectionsExchangers.Get("trader");
  int told = 0;
  const Framework::Listener listener(trader.OnExchange, [&](const auto&, int, const auto&, const auto&) { ++told; });
  for (const auto& test : cases) {
    SCOPED_TRACE(test.What);
    Hold({4, 1, 0, 2});
    Player.SetCounter("points", test.Points);
    // Of four ropes three are spare, the lamp has no spare, and the trader doesn't take the leaf
    // although it has one.
    EXPECT_EQ(trader.GetDuplicates(Player.User), std::vector<std::string>(3, "rope"));
    EXPECT_EQ(trader.Exchange(Player.User, test.Grade, test.Given) != nullptr, test.IsMade);
    EXPECT_EQ(Player.Counter("points"), test.PointsLeft);
    EXPECT_EQ(Held(), test.After);
  }
  // Two of the cases are trades that go through. The supply is not set back between cases, so it
  // adds up to one for each of them.
  EXPECT_EQ(told, 2);
  EXPECT_EQ(Player.Counter("supply"), 2);
}

// One pass takes at most 1000 duplicates of a card. The rope is in both collections of the album,
// so the conversion makes two passes and takes about 2000, well within the limit of 5000.
TEST_F(Albums, MoreDuplicatesThanAnybodyHasCostNoTimeAndNoMemory) {
  Hold({MaxInt, 0, 0, 0});
  EXPECT_EQ(std::ssize(Player.Configuration.CollectionsExchangers.Get("trader").GetDuplicates(Player.User)), 1000);
  Player.Award(R"({"convert_album_duplicates": ["summer"]})");
  EXPECT_GT(Held()[0], MaxInt - 5000);
}

// The basket holds 3 Common tickets and 1 Rare one, so four packs of one card use up a cycle. The
// map is the only Rare card, so its count must equal the number of cycles whatever the order of
// the draws, and the progress is back at 0 after each.
TEST_F(Albums, EachCycleOfABasketGivesExactlyItsTickets) {
  for (int cycle = 1; cycle <= 4; ++cycle) {
    for (int pack = 0; pack < 4; ++pack) Open("single");
    EXPECT_EQ(Held()[2], cycle);
    EXPECT_EQ(Player.User.GetCollectionItemsPackBasket("usual").CurrentBasketProgress.Count(), 0);
  }
  EXPECT_EQ(Held()[3], 0) << "its album is closed";

  // Opens the woods and their album. With one of each other card in hand, the leaf is the only one
  // the player lacks, so the unique card has to be the leaf.
  Player.SetCounter("autumn", 1);
  Hold({1, 1, 1, 0});
  Open("new");
  EXPECT_EQ(Held()[3], 1);
}

TEST_F(Albums, ACardComesOutNoMoreOftenThanItsTicketsAndOnceInAPack) {
  // Uses up both tickets of the rope beforehand. The two Common cards that follow can then only be
  // lamps, which have two tickets as well.
  Player.User.GetCollectionItemsRarityBasket(0).IncProgress("rope");
  Player.User.GetCollectionItemsRarityBasket(0).IncProgress("rope");
  Open("common");
  Open("common");
  EXPECT_EQ(Held(), (Copies{0, 2, 0, 0}));

  Player.User.GetCollectionItemsRarityBasket(0).Clear();
  // The rope is the only open card that the player lacks, so it fills the unique place. The
  // guaranteed Common card must then be the lamp, as the rope is already in the pack.
  Hold({0, 1, 1, 0});
  const AwardResult opened = Open("all");
  const auto& result = dynamic_cast<const CollectionItemsPackReward::Result&>(*opened);
  EXPECT_EQ(*result.Items,
            (std::vector{&Player.User.GetCollectionItem("rope"), &Player.User.GetCollectionItem("lamp")}));
  EXPECT_EQ(result.CardsAmount, 2);
  EXPECT_EQ(GetCardsInPack(Player.User, "all"), 2);
}

// The size ranges from 2 to 5, and the number shown is the lower end. The seed is still 0
// afterwards, so looking at a pack doesn't change later draws.
TEST_F(Albums, APackOfRandomSizeIsShownWithoutDrawing) {
  EXPECT_EQ(GetCardsInPack(Player.User, "some"), 2);
  EXPECT_EQ(Player.User.GetRandom("collection_items").Seed(), 0);
}

// The epic pack could fill its unique place, yet the player gets nothing, so a failure leaves no
// half-opened pack. Four unique cards are too many because only three are open. The huge count is
// 2^32 + 1, which would become 1 if it were cut to 32 bits, so the error shows that it isn't.
TEST_F(Albums, APackThatCannotBeFilledGivesNothing) {
  const std::pair<const char*, const char*> cases[] = {
      {"epic", "Not found items with rarity Epic"},
      {"too_many", "The selected albums have no card left for the pack"},
      {"bare", "The basket 'bare' has no tickets"},
      {"huge", "Value was too large or too small."},
  };
  for (const auto& [pack, error] : cases) {
    EXPECT_EQ(ErrorOf([&] { Open(pack); }), error);
    EXPECT_EQ(Held(), (Copies{0, 0, 0, 0}));
  }
}

// Camp comes before trail, so it gets the rope. The leaf's album is found although its requirement
// isn't met, since the index ignores requirements. The unknown cup shows the two ways to fail:
// null for the album, an error for the collection.
TEST_F(Albums, ACardBelongsWhereItIsListedFirst) {
  CollectionsService service;
  service.Load(Player.Configuration);
  EXPECT_EQ(service.GetCollectionByItemId("rope").Id(), "camp");
  EXPECT_EQ(service.TryGetAlbumByItemId("leaf")->Id(), "autumn");
  EXPECT_EQ(service.TryGetAlbumByItemId("cup"), nullptr);
  EXPECT_THROW(service.GetCollectionByItemId("cup"), Framework::KeyNotFoundError);
}

}  // namespace

}  // namespace Zendrik::Shared
