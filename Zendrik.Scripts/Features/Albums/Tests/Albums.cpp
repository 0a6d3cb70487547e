// Packs, the album, the exchange and the finds, in the whole game.

#include <fmt/format.h>

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Text/Localization.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/CollectionRewards.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Albums/Cards.h"
#include "Zendrik.Scripts/Features/Albums/Exchange/DuplicatesPopup.h"
#include "Zendrik.Scripts/Features/Albums/Exchange/LunchBox.h"
#include "Zendrik.Scripts/Features/Albums/Packs/PackScreen.h"
#include "Zendrik.Scripts/Features/Albums/Repeating/CompletedCollectionScreen.h"
#include "Zendrik.Scripts/Features/Board/Actors/RewardsAnimationMono.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;

// Moving the clock by this length carries a test from any moment of one season to the same moment
// of the next. Two albums take turns, so one step switches between the road and the old world, and
// two steps bring the first album back, emptied.
constexpr auto AlbumSeason = std::chrono::days(28);

// The reward is built here and not read from the configuration, so a test can hand out any tier
// without playing towards it. It goes straight to the given user alone: in a running game the
// client and the server each need their own call, as PacksOf does. The tests use tiers 1 to 6.
Shared::AwardResult AwardPack(Shared::IUser& user, int tier) {
  Shared::CollectionItemsPackReward pack;
  pack.CollectionItemsPack = "collection_items_pack_t" + std::to_string(tier);
  pack.AlbumsSelector = Shared::RequirementAlbumsSelector::Instance();
  return pack.Award(user);
}

// A player without a running game, for tests of the rules alone. The user is built from a
// reference to the configuration, so Configuration has to stay declared before User: members are
// built in that order and destroyed in reverse. The destructor's body runs before either is
// destroyed, so the user is deactivated while both still exist.
struct Collector {
  Collector() {
    LocalGame::SetUpNewPlayer(User, 1, SteppedGame::StartTime, "board+albums");
    User.ActivateAll();
  }
  ~Collector() { User.DeactivateAll(); }

  const std::unique_ptr<Shared::Metadata> Configuration = LocalGame::LoadConfiguration();
  Shared::UserClientData User{*Configuration};
};

// In each round the clock is set to the last moment of the present season and then to the first of
// the next. Each time 600 packs are drawn, a hundred of each tier, so that a tier with nothing to
// draw at a boundary would throw.
TEST(AlbumRules, EveryTierCanBeDrawnFromTheFirstMomentOfEverySeasonToItsLast) {
  Collector player;
  Shared::IUser& user = player.User;
  const Shared::ScheduleDescription& seasons = player.Configuration->Schedules.Get("album_season");
  for (int season = 0; season < 4; ++season) {
    // This is calculated anew in each round from the user's clock, which the round before has left
    // at the start of a season. So the four rounds walk through four successive boundaries.
    const std::int64_t end = seasons.Calculate(user, user.Time().Now()).RangeState.NextTs;
    for (const std::int64_t now : {end - 1, end}) {
      user.Time().CurrentTime.SetValue(now);
      for (int pack = 0; pack < 600; ++pack) ASSERT_NO_THROW(AwardPack(user, 1 + pack % 6));
    }
    const auto [road, oldWorld] = std::pair(user.GetCollectionItem("treasures_6").Collected.Value(),
                                            user.GetCollectionItem("legends_6").Collected.Value());
    // The clock now stands just past the boundary, so the round with season 0 ends in the old
    // world and the one with season 1 on the road. The cards of the album that has ended must be
    // back at zero, although 600 packs were drawn in its last moment.
    EXPECT_EQ(road > 0, season % 2 == 1);
    EXPECT_EQ(oldWorld > 0, season % 2 == 0);
  }
}

TEST(AlbumRules, APlayerWithEverythingBeginsWithDuplicatesInEitherSeason) {
  const std::unique_ptr<Shared::Metadata> configuration = LocalGame::LoadConfiguration();
  const auto& exchanger = configuration->CollectionsExchangers.Get(ExchangerId);
  // The two start times lie one season apart, so that each of the two albums is the active one
  // once.
  for (const std::chrono::milliseconds later : {0 * AlbumSeason, AlbumSeason}) {
    Shared::UserClientData user(*configuration);
    LocalGame::SetUpNewPlayer(user, 1, SteppedGame::StartTime + later.count(), "everything");
    // The second start finds the player as the first one left them. The same 51 points show that
    // activating neither trades the duplicates away nor adds more of them.
    for (int start = 0; start < 2; ++start) {
      user.ActivateAll();
      EXPECT_EQ(exchanger.GetDuplicatePoints(user, exchanger.GetDuplicates(user)), 51);
      user.DeactivateAll();
    }
  }
}

// A path holds indices into the cards, one entry for each copy given away, so an index may repeat.
// One copy of each card is kept: three copies of a card leave two to trade. An empty path means
// that nothing is chosen.
TEST(AlbumRules, TheAutomaticChoiceIsTheSmallestSumThatSuffices) {
  Shared::TestPlayer player(R"({"collection_items": {
    "0": {}, "3": {"exchange_points": 3}, "4": {"exchange_points": 4}, "4b": {"exchange_points": 4}, "6": {"exchange_points": 6},
    "6b": {"exchange_points": 6}, "8": {"exchange_points": 8}, "9": {"exchange_points": 9}, "11": {"exchange_points": 11}}})");
  const struct {
    std::vector<std::pair<const char*, int>> Copies;
    int Target;
    std::vector<std::size_t> Path;
  } cases[] = {
      {{{"3", 3}, {"4", 2}, {"9", 2}}, 10, {0, 0, 1}},
      {{{"3", 3}, {"4", 2}, {"9", 2}}, 7, {0, 1}},
      {{{"3", 2}, {"4", 2}, {"9", 2}}, 6, {0, 1}},
      {{{"6", 2}, {"6b", 2}}, 5, {0}},
      {{{"0", 5}, {"4", 2}, {"4b", 2}, {"8", 2}}, 8, {1, 2}},
      {{{"11", 2}}, 5, {}},
      {{{"3", 3}}, 7, {}},
  };
  for (const auto& test : cases) {
    std::vector<DestructionSelectedCardData> cards;
    for (const auto& [id, copies] : test.Copies) {
      // Setting the copies instead of adding to them keeps the cases apart, since all of them
      // share one player. The order in which the cards are pushed gives the indices that Path
      // refers to.
      player.User.GetCollectionItem(id).Collected.SetValue(copies);
      cards.push_back({&player.User.GetCollectionItem(id)});
    }
    EXPECT_EQ(GetPathToExchange(cards, test.Target), test.Path) << test.Target;
  }
}

// Runs the whole game with a client and a server that each hold their own copy of the player.
// Tests change the server's copy while the client is closed, or both copies alike while it runs,
// and then play through the screens. Most end in Settle, which checks that the two copies have
// stayed equal.
class AlbumTest : public GameTest {
 protected:
  AlbumTest() {
    StartAt = "board+menu+albums";
    Start();
    Player.Frames(2);
  }

  // The wait comes first so that what the client has already done has reached the server before
  // the client quits. With the client gone only the server's user needs the change, and the next
  // start begins from it. Time that passes inside the callback counts as time away from the game.
  void ChangeWhileClosed(const std::function<void(Shared::IUser&)>& change) {
    WaitForServer();
    Quit();
    change(ServerUser());
    Start();
  }
  void OpenFromMenu(std::string_view entry) {
    Player.Frames(12);
    Player.Click("OpenMenuButton");
    Player.Frames(10);
    Player.Click(entry);
  }
  // Presses on every reward and pack until nothing is open but that.
  void CollectUntil(std::string_view name) {
    Player.Run(
        fmt::format("pressing PackScreen/Collect EventRewardScreen/Collect RewardScreen/Collect\nuntil {}", name));
  }
  // This is a check as well as a wait: the bot plays until no popup is waiting, and then any
  // difference between the client's and the server's player fails the test.
  void Settle() {
    Bot bot(*this, {.OnlyRolls = true});
    bot.PlayUntil([this] { return !Get<PopupManager>().HasAwaitingPopups(); });
    EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
  }
  std::int64_t Counter(std::string_view id) { return User().GetCounter(id).Amount(); }
  // Reads the amount out of the action's reward without carrying the action out. Expected totals
  // thus follow the configuration instead of repeating its numbers.
  std::int64_t SuppliesOf(const std::string& action) {
    return Shared::GetCounterValue(*User().Metadata().Actions.Get(action).Reward, "supply", User());
  }
  // Dereferences the result directly, so it may be called only while an album is active.
  const Shared::CollectionAlbumDescription& Album() { return *Get<ClientData>().CollectionData.TryGetActiveAlbum(); }
  // Awards each tier to both copies of the player, so that they stay equal, and returns the
  // client's results for the screen. The wait lets both draw from the same state. The cast is to a
  // reference, so a result of another kind throws instead of passing on a null.
  PackResults PacksOf(std::initializer_list<int> tiers) {
    WaitForServer();
    PackResults packs;
    for (const int tier : tiers) {
      AwardPack(ServerUser(), tier);
      packs.push_back(dynamic_cast<const PackResults::value_type&>(*AwardPack(User(), tier)));
    }
    return packs;
  }
};

TEST_F(AlbumTest, EveryCardHasItsLookAndTheRatesAreThoseOfTheConfiguration) {
  // The empty first argument serves only to pick the type T, since a lambda cannot be called with
  // a plain template argument. A description may still be loading, in which case the game runs on
  // until it is there.
  const auto load = [&]<class T>(std::type_identity<T>, std::string id) {
    const auto look = ViewDescriptionManager::GetViewDescriptionOrPlain<T>(id);
    if (!look.IsCompleted()) Player.WaitUntil([&] { return look.IsCompleted(); }, id);
    return look.GetResult();
  };
  // Indexed by the numeric value of the card's rarity, so the order matters. The last two of the
  // seven rarities share the rates of epic and legendary cards.
  const std::array rates{"RateOrdinary",  "RateCommon", "RateRare",     "RateEpic",
                         "RateLegendary", "RateEpic",   "RateLegendary"};
  std::set<std::string> pictures;
  for (const Shared::CollectionItemDescription& card : User().Metadata().CollectionItems) {
    SCOPED_TRACE(card.Id());
    const auto look = load(std::type_identity<CollectionItemViewDescription>(), card.Id());
    EXPECT_EQ(look->Rarity, card.Rarity);
    EXPECT_TRUE(pictures.insert(look->Icon.Key).second) << "another card shows " << look->Icon.Key;
    EXPECT_TRUE(Engine::Localization::HasTerm(look->Name));
    // Finds are left out of the comparison of exchange rates, but their rarity, picture and name
    // have been checked above.
    if (card.Id().starts_with("finds_")) continue;
    EXPECT_EQ(load(std::type_identity<ExchangeCardRatesViewDescription>(), rates[static_cast<std::size_t>(card.Rarity)])
                  ->Multiplier,
              card.ExchangePoints);
  }
}

TEST_F(AlbumTest, APageShowsACardOnceItsPictureIsLoaded) {
  OpenFromMenu("DailyButton");
  Player.Click("camp");
  Player.Wait("CollectionWindow/PageCounter=1/8");
  int cards = 0;
  // Runs for each part on every poll, so an icon that is shown without its picture fails the test
  // at once, even if the picture would arrive a moment later.
  const auto lookAt = [&](const Engine::Object& part) {
    if (!Player.HasName(part, "Face/Icon")) return;
    ++cards;
    EXPECT_TRUE(part.Find<Engine::Image>()->Sprite());
  };
  Player.WaitUntil(
      [&] {
        // Without this reset the count would add up over the polls and could pass six, or reach it
        // with fewer cards on the page.
        cards = 0;
        if (Engine::Object* const page = Player.Shown("CollectionWindow")) Player.ForEachShown(*page, lookAt);
        return cards == 6;
      },
      "the cards");
  const auto look =
      ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionItemViewDescription>("camp_1").GetResult();
  EXPECT_EQ(Player.Wait("CollectionWindow/Sky").Find<Engine::Image>()->Color(), look->Sky);
  EXPECT_EQ(Player.Wait("CollectionWindow/Ground").Find<Engine::Image>()->Color(), look->Ground);
}

TEST_F(AlbumTest, AnAlbumFilledByPacksPaysEveryRewardOnceWhateverIsKilled) {
  // The total is worked out before anything is paid: what the player has, the album's own reward
  // and the claim of each collection. Later balances are compared with it exactly, so a reward
  // that is missing or paid twice shows up.
  const std::int64_t ofAlbum = SuppliesOf(Album().CompleteAction);
  std::int64_t due = Counter("supply") + ofAlbum;
  for (const std::string& id : Album().Collections) due += SuppliesOf("claim_" + id);

  // Packs that are never shown bring all but one card.
  ChangeWhileClosed([](Shared::IUser& user) {
    for (int pack = 0; pack < 200; ++pack) AwardPack(user, 1 + pack % 6);
    // Taking this one card away keeps both its page and the album from being complete. Five of the
    // page's six cards remain, which is the count that the badge has to show below.
    user.GetCollectionItem("camp_3").Collected.SetValue(0);
    user.GetCounter(ExchangePointsId).SetAmount(120);
  });
  Player.Wait("EventRewardScreen");
  // The game is stopped while the first reward screen is open, with rewards still to be told.
  // After the restart they must be paid in full, and none of them a second time.
  Restart();
  Settle();
  EXPECT_EQ(Counter("supply"), due - SuppliesOf("claim_camp") - ofAlbum);
  EXPECT_EQ(Get<MoreNotifyAggregator>().NotifyCounter().Value(), 5)
      << "the cards of the one collection that is unclaimed";

  // The best lunch box has a card that the player lacks. The album's trade brings packs again.
  OpenFromMenu("DailyButton");
  Player.Click("DuplicateButton");
  Player.Click("Grade3/ExchangeButton");
  // The card from the box completes its page, the page completes the album, and only then are the
  // duplicates traded. Each title is waited for in turn, so another order would not get through.
  for (const char* title : {"Collection complete!", "Album complete!", "Duplicates traded!"}) {
    Player.Run(
        fmt::format("pressing PackScreen/Collect EventRewardScreen/Collect\nuntil EventRewardScreen/Title={}", title));
  }
  Player.Run("until PackScreen");
  Settle();
  EXPECT_EQ(Counter("supply"), due);
  EXPECT_GT(Counter(ExchangePointsId), 120);

  // One more start with everything paid shows that a complete album does not pay again.
  Restart();
  Settle();
  EXPECT_EQ(Counter("supply"), due);
}

TEST_F(AlbumTest, AnExchangeAfterAnIdleHalfHourLeavesEqualStates) {
  ChangeWhileClosed([](Shared::IUser& user) {
    user.GetCounter("energy").SetAmount(40);
    user.GetCollectionItem("camp_1").Collected.SetValue(3);
    user.GetCollectionItem("wheels_6").Collected.SetValue(2);
    user.GetCollectionItem("rations_6").Collected.SetValue(2);
  });
  OpenFromMenu("DailyButton");
  Player.Click("DuplicateButton");
  // One copy of each card stays with the player, so the 14 points come from two spare copies of
  // camp_1 and one each of the other two cards.
  EXPECT_EQ(Player.TextOf("CurrencyValue"), "14");
  Player.Wait("Grade2/Locked");
  Player.Click("Grade1/ExchangeButton");
  Player.Click("AutoSelectToggle");
  EXPECT_EQ(Player.TextOf("ExchangeValue"), "10/10");
  const auto colors = [&] {
    std::vector<Engine::Color> all;
    Player.ForEachShown(Player.Wait("DuplicatesPopup"), [&](Engine::Object& part) {
      if (part.Name() == "CardColorState") all.push_back(part.Find<Engine::Image>()->Color());
    });
    return all;
  };
  const Engine::Color full = colors().front();
  // Once the target is met all cards share one colour, and while a point is lacking none has it.
  // The first colour is therefore taken at 10/10 as the measure for both states.
  EXPECT_THAT(colors(), testing::Each(full)) << "also of the card that isn't chosen";
  Player.Click("DuplicatesPopup/camp_1");
  Player.Click("ButtonMinus");
  // A copy of camp_1 is worth one point, so giving one less brings the sum just below the target.
  // That must lock the exchange and switch the automatic choice off.
  EXPECT_EQ(Player.TextOf("ExchangeValue"), "9/10");
  EXPECT_THAT(colors(), testing::Each(testing::Ne(full)));
  EXPECT_FALSE(Engine::Player::CanBePressed(Player.Wait("DuplicatesPopup/ExchangeButton")));
  EXPECT_TRUE(Player.Shown("AutoSelectToggle/Off"));
  Player.Click("ButtonPlus");
  Player.Click("AutoSelectToggle");
  EXPECT_EQ(Player.TextOf("ExchangeValue"), "10/10") << "instead of the player's own choice, not on top of it";

  WaitForServer();
  // The time passes with the popup open and all earlier actions already with the server. Energy
  // begins at 40 and must be at 55 after the exchange, with both sides agreeing on it.
  Play.Pass(30min);
  Player.Click("DuplicatesPopup/ExchangeButton");
  Player.Wait("PackScreen");
  WaitForServer();
  EXPECT_EQ(Counter("energy"), 50 + 5);
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(AlbumTest, ALunchBoxThatIsClosedEarlyHasItsPacksOpenedOnTheBoard) {
  ChangeWhileClosed([](Shared::IUser& user) {
    user.GetCollectionItem("treasures_2").Collected.SetValue(3);
    user.GetCounter(ExchangePointsId).SetAmount(10);
  });
  OpenFromMenu("DailyButton");
  Player.Click("DuplicateButton");
  Player.Click("Grade2/ExchangeButton");
  Player.Click("AutoSelectToggle");
  Player.Click("DuplicatesPopup/ExchangeButton");
  Player.Wait("LunchBox");
  // Leaves the box some time to play before it is closed, so that the back key interrupts it
  // partway.
  Player.Frames(90);
  Player.Back();
  Player.WaitUntilGone("LunchBox");
  // The packs must wait while the player backs out through the exchange and the album, and may
  // open only when both screens are gone.
  for (const char* screen : {"ExchangeScreen", "AlbumScreen"}) {
    EXPECT_FALSE(Player.Shown("PackScreen"));
    Player.Wait(screen);
    Player.Back();
    Player.WaitUntilGone(screen);
  }
  Player.Wait("PackScreen");
  Settle();
}

TEST_F(AlbumTest, ALunchBoxThatOpensAsTheSeasonEndsClosesAgain) {
  ChangeWhileClosed([](Shared::IUser& user) { user.GetCollectionItem("treasures_2").Collected.SetValue(4); });
  OpenFromMenu("DailyButton");
  Player.Click("DuplicateButton");
  Player.Click("Grade1/ExchangeButton");
  Player.Click("AutoSelectToggle");
  WaitForServer();
  Player.ClickAt(*Engine::Player::PlaceOf(*Engine::Player::Shown("DuplicatesPopup/ExchangeButton")), 0);
  // The season ends right after the press, with no wait for the box to appear, so the exchange and
  // the change of album meet. Nothing else is under way, because the server has caught up before
  // the press.
  Play.Pass(AlbumSeason);
  Settle();
  EXPECT_FALSE(Get<LunchBoxViewModel>().IsShowed());
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(AlbumTest, TheSeasonChangesWithTheAlbumOpenAndWhileThePlayerIsAway) {
  ChangeWhileClosed([](Shared::IUser& user) { user.GetCollectionItem("treasures_2").Collected.SetValue(4); });
  OpenFromMenu("DailyButton");
  Player.Click("camp");
  Player.Wait("CollectionWindow");
  WaitForServer();
  Play.Pass(AlbumSeason);
  // No key is pressed here: both windows have to close by themselves when their album ends.
  Player.WaitUntilGone("CollectionWindow");
  Player.WaitUntilGone("AlbumScreen");
  // Its 45 points buy the second lunch box.
  Player.Run("pressing EventRewardScreen/Collect\nuntil EventRewardScreen/Title=Duplicates traded!");
  Settle();
  // The box costs 40 of the 45 points, and the rest is kept for the new season, while the cards
  // themselves are gone.
  EXPECT_EQ(Counter(ExchangePointsId), 5);
  EXPECT_EQ(User().GetCollectionItem("treasures_2").Collected.Value(), 0);

  OpenFromMenu("DailyButton");
  Player.Wait("AlbumName=The Old World");
  Player.Wait("breakfast");
  EXPECT_FALSE(Player.Shown("camp"));
  EXPECT_GE(Player.TextOf("AllCardsCounter"), "4/48");

  ChangeWhileClosed([&](Shared::IUser& user) {
    user.GetCollectionItem("legends_2").AddCopies(2);
    Play.Pass(AlbumSeason);
  });
  Player.Wait("EventRewardScreen");
  Settle();
  EXPECT_EQ(Album().Id(), "album_road");
  EXPECT_EQ(User().GetCollectionItem("legends_2").Collected.Value(), 0);
}

TEST_F(AlbumTest, EveryNewAlbumIsToldOnceWithItsFirstCards) {
  Settle();
  EXPECT_EQ(Counter("album_is_new"), 0) << "the first follows no other";
  for (const char* album : {"The Old World", "Life on the Road", "The Old World"}) {
    ChangeWhileClosed([this](Shared::IUser& user) {
      // The two cards belong to different albums. Giving both means that whichever album is active
      // has duplicates to trade when its season ends.
      for (const char* card : {"camp_1", "breakfast_1"}) user.GetCollectionItem(card).AddCopies(12);
      Play.Pass(AlbumSeason);
    });
    // The old album's trade has to be told before the new album's greeting, so the two are waited
    // for in this order.
    CollectUntil("EventRewardScreen/Title=Duplicates traded!");
    CollectUntil(fmt::format("EventRewardScreen/Title={}", album));
    Settle();
    // The greeting has been seen by now, so another start within the same season must not show it
    // again.
    Restart();
    Player.Frames(30);
    EXPECT_FALSE(Player.Shown("EventRewardScreen")) << album;
    EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
  }

  // Another season ends while its greeting is still open.
  ChangeWhileClosed([this](Shared::IUser&) { Play.Pass(AlbumSeason); });
  Player.Wait("EventRewardScreen/Title=Life on the Road");
  // The game is running here, so both copies of the player need the same change to stay equal. The
  // cards give the album something to trade when its season ends under the open greeting.
  ChangeClientAndServer([](Shared::IUser& user) { user.GetCollectionItem("camp_1").AddCopies(12); });
  Play.Pass(AlbumSeason);
  CollectUntil("EventRewardScreen/Title=Duplicates traded!");
  Settle();
}

TEST_F(AlbumTest, WhatWasFullWhenItsSeasonEndedIsPaidOnceAndLeavesTheNewAlbumAlone) {
  // The claim of treasures is subtracted because the loop below adds every page, while this one is
  // marked as already claimed before the season ends.
  std::int64_t due = Counter("supply") + SuppliesOf(Album().CompleteAction) - SuppliesOf("claim_treasures");
  const std::vector<std::string> pages = Album().Collections;
  for (const std::string& page : pages) due += SuppliesOf("claim_" + page);
  ChangeWhileClosed([&](Shared::IUser& user) {
    for (const std::string& page : pages) {
      for (const std::string& id : user.GetCollection(page).Description.Items) user.GetCollectionItem(id).AddCopies(1);
    }
    user.GetCollection("treasures").RewardClaimed.SetValue(true);
    // Two seasons bring the same album back. Its pages have the same names as those still to be
    // paid, so a payment that touched the new run would show in the checks at the end.
    Play.Pass(2 * AlbumSeason);
  });
  Player.Wait("EventRewardScreen");
  Restart();
  Settle();
  EXPECT_EQ(Counter("supply"), due);
  EXPECT_EQ(User().GetCollectionItem("camp_1").Collected.Value(), 0);
  EXPECT_FALSE(User().GetCollection("camp").RewardClaimed.Value());
  EXPECT_EQ(Counter("album_completed"), 0);
}

TEST_F(AlbumTest, TheBoardCountsWhatAPagePaysWhenItsScreenTellsOfIt) {
  ChangeWhileClosed([](Shared::IUser& user) {
    for (const char* card : {"camp_1", "camp_2", "camp_3", "camp_4", "camp_5", "camp_6"})
      user.GetCollectionItem(card).AddCopies(1);
  });
  std::set<std::string> counted;
  Player.WaitUntil(
      [&] {
        // Every text that the counter shows before the prize screen is gathered, so even a brief
        // early rise would leave a second entry in the set.
        if (Player.Shown("SupplyPill/Supply")) counted.insert(Player.TextOf("SupplyPill/Supply"));
        return Player.Shown("EventRewardScreen") != nullptr;
      },
      "the prize");
  EXPECT_THAT(counted, testing::ElementsAre("0"));
  const std::int64_t paid = SuppliesOf("claim_camp");
  // The player's data already holds the reward while the board has been showing 0. The board's
  // figure follows only after the screen has been dealt with.
  EXPECT_EQ(Counter("supply"), paid);
  Settle();
  Player.Frames(60);
  EXPECT_EQ(Player.TextOf("SupplyPill/Supply"), NumberFormatter::AsLargeReward(paid));
}

TEST_F(AlbumTest, ACardThatTwoPacksBringIsNewInTheFirst) {
  Shared::CollectionItemData& card = User().GetCollectionItem("camp_1");
  // One copy for each of the two packs, which amounts to owning none before the first. The first
  // pack must therefore call the card new and the second must not.
  card.AddCopies(2);
  const PackResults::value_type pack(User().Metadata().CollectionItemsPacks.Get("collection_items_pack_t1"), {&card},
                                     1);
  auto& screen = Get<CollectionCardsCollectScreenUIPresenter>();
  screen.Init({pack, pack}, {});
  Forget(screen.LoadNextPack());
  for (const bool isNew : {true, false}) {
    Player.Wait("PackScreen/Collect");
    Player.Frames(30);
    EXPECT_EQ(static_cast<bool>(Player.Shown("PackScreen/IsNew")), isNew);
    Player.Click("PackScreen/Collect");
    Player.WaitUntilGone("PackScreen/Collect");
  }
  // The copies were given to the client alone, so they are taken back to leave it equal to the
  // server.
  card.AddCopies(-2);
}

TEST_F(AlbumTest, ThePackScreenOpensWhateverItIsHandedOnceAndLetsGo) {
  auto& screen = Get<CollectionCardsCollectScreenUIPresenter>();
  const Shared::OrFlag& widgetsHeld = Get<IUIFeedbackContext>().GlobalWidgetsFlag;
  std::vector<std::string> calls;
  // A run without packs has nothing to open, yet its callback must still be called, and the
  // widgets must not be held back for it.
  screen.Init({}, [&] { calls.push_back("none"); });
  EXPECT_FALSE(widgetsHeld.Value());

  const PackResults first = PacksOf({5, 1}), second = PacksOf({2});
  const PackResults withSameCards{PackResults::value_type(second[0].Pack, *second[0].Items, second[0].CardsAmount)};
  screen.Init(first, [&] { calls.push_back("replaced"); });
  // The same packs are handed over again before the screen has opened. They must be opened once,
  // and only the later callback is called.
  screen.Init(first, [&] { calls.push_back("first"); });
  Forget(screen.LoadNextPack());
  Player.Wait("PackScreen");
  // These arrive while the screen is open and must queue up behind the first run. The last one
  // holds the very same cards as the one before it but is a run of its own, with its own callback.
  screen.Init(second, [&] { calls.push_back("second"); });
  screen.Init(withSameCards, [&] { calls.push_back("with the same cards"); });

  // An early press counts for its own pack alone.
  Player.Back();
  Player.Wait("PackScreen/CardRarity=Epic");
  Player.Wait("PackScreen/Collect");
  Player.WaitUntilGone("PackScreen/Collect");
  for (const PackResults::value_type& pack : {first[1], second[0], withSameCards[0]}) {
    Player.Wait("PackScreen/Collect");
    Player.Frames(60);
    const std::string top = Player.TextOf("CardName");
    // Dragging must bring another card to the front on every pack, including those that came in
    // while the screen was open.
    Player.Drag("PackScreen/Cards", {300, 0});
    Player.Frames(10);
    EXPECT_NE(Player.TextOf("CardName"), top) << pack.Pack.Id();
    Player.Click("PackScreen/Collect");
    Player.WaitUntilGone("PackScreen/Collect");
  }
  Player.WaitUntil([&] { return !screen.IsOpen(); }, "the end of the run");
  EXPECT_THAT(calls, testing::ElementsAre("none", "first", "second", "with the same cards"));
  Player.WaitUntil([&] { return !widgetsHeld.Value(); }, "the widgets to be let go");

  // The back key closes a reward screen without collecting; its pack is opened all the same.
  auto& rewards = Get<UniversalRewardScreenViewModel>();
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  Forget(stash->InitializeStash(PacksOf({1}).front(), {}));
  Player.Frames(10);
  Get<PopupManager>().AddOverPopup(std::make_unique<UniversalRewardScreenViewModel::Executor>(
      rewards, UniversalRewardScreenViewModel::Showing{stash}));
  Player.Wait("RewardScreen/Collect");
  Player.Frames(10);
  Player.Back();
  Player.Wait("PackScreen");
  Settle();
}

// Whenever that is: the screen is loaded over some frames.
TEST_F(AlbumTest, APackWhoseScreenIsLoadingStaysShutWhenTheGameCloses) {
  // Each round closes the game one frame later into the loading, from no frames to five. It stops
  // early once the screen has appeared, as there is no loading left to interrupt.
  for (int frames = 0; frames < 6; ++frames) {
    // Fetched again in each round, because the restart at the end of the one before has replaced
    // the running game.
    auto& screen = Get<CollectionCardsCollectScreenUIPresenter>();
    screen.Init(PacksOf({1}), {});
    Forget(screen.LoadNextPack());
    Player.Frames(frames);
    if (Player.Shown("PackScreen")) break;
    Restart();
  }
}

TEST_F(AlbumTest, WhileTheDiceRollByThemselvesPacksAndSetsAreCollectedWithoutAPress) {
  const PackResults packs = PacksOf({1});
  const Shared::CollectionDescription& finds = User().GetCollection("finds_pockets").Description;
  for (Shared::IUser* user : {static_cast<Shared::IUser*>(&User()), static_cast<Shared::IUser*>(&ServerUser())}) {
    for (const std::string& id : finds.Items) user->GetCollectionItem(id).AddCopies(1);
  }
  // A popup holds the dice.
  Property<bool>& isAuto = Get<ClientData>().IsAutoDiceRoll;
  Framework::Deferred<> closed;
  // The popup's task switches the automatic roll on once the board is idle and then waits on
  // closed, so the popup stays and no dice roll while the two screens are tried. It goes on until
  // closed is completed below.
  Get<PopupManager>().AddRootPopup(std::make_unique<SimpleTaskExecutor>(
      [&](PopupTriggerEvent) {
        isAuto.SetValue(true);
        return closed.GetAwaiter();
      },
      0, PopupTriggerEvent::PathIdle, false));
  Player.WaitUntil([&] { return isAuto.Value(); }, "the board to rest");

  bool isOpened = false;
  auto& packScreen = Get<CollectionCardsCollectScreenUIPresenter>();
  packScreen.Init(packs, [&] { isOpened = true; });
  Forget(packScreen.LoadNextPack());
  Player.Wait("PackScreen/Countdown");
  Player.WaitUntil([&] { return isOpened; }, "the cards to be collected");

  const std::int64_t energy = Counter("energy");
  auto& setScreen = Get<ItemCollectionRewardScreenViewModel>();
  // Setup is called from the callback of Show because the screen has to be shown before it is
  // given its collections. The empty list means that no card is named as the last one found.
  setScreen.Show([&] { setScreen.Setup({{&finds, {}}}); });
  Player.Wait("CompletedCollection/Countdown");
  Player.WaitUntil([&] { return !setScreen.IsShowed(); }, "the reward to be collected");
  EXPECT_EQ(Counter("energy"), energy + 5);

  // The automatic roll is switched off before the popup is released. In the other order the dice
  // could start to roll by themselves as soon as it closes.
  isAuto.SetValue(false);
  closed.Complete();
  Settle();
}

TEST_F(AlbumTest, OneChestCompletesTwoSetsOfFinds) {
  // A luck with which a big chest has a card of each.
  Collector trial;
  std::int64_t seed = 0;
  std::vector<std::string> missing;
  // Goes on while both cards come from the pockets or neither does, so it stops at the first seed
  // whose two cards belong to different sets. The trial player is separate, so the search leaves
  // the game's player untouched.
  while (missing.empty() || missing[0].starts_with("finds_pockets") == missing[1].starts_with("finds_pockets")) {
    trial.User.GetRandom("chest_cards").SetSeed(++seed);
    const auto award =
        Shared::TryGet<Shared::CollectionItemsReward>(*trial.Configuration->Tiles.Get("big_chest").StandReward)
            ->Award(trial.User);
    missing.clear();
    for (const auto& drawn : dynamic_cast<const Shared::CollectionItemsReward::Result&>(*award).Items)
      missing.push_back(drawn.Item->Id());
  }
  ChangeWhileClosed([&](Shared::IUser& user) {
    // The same seed makes the chest draw the same two cards as in the trial.
    user.GetRandom("chest_cards").SetSeed(seed);
    for (const char* set : {"finds_pockets", "finds_first_aid"}) {
      for (const std::string& id : user.GetCollection(set).Description.Items)
        user.GetCollectionItem(id).Collected.SetValue(std::ranges::count(missing, id) == 0);
    }
    // With a highest roll of 1 the next throw can only reach the tile one step ahead, and that
    // tile is turned into the big chest.
    user.GetCounter("dice_roll_max").SetAmount(1);
    auto& graph = user.CurrentPath().GraphData;
    graph.Tiles[graph.GetTilesForwardWithDistance(1).front().TileId].Tile.SetValue(
        &user.Metadata().Tiles.Get("big_chest"));
  });

  const std::int64_t energy = Counter("energy");
  Player.Frames(12);
  Player.Click("DiceButton");
  std::set<std::uint64_t> afloat, seen;
  Player.WaitUntil(
      [&] {
        // The set of prizes now visible is rebuilt on each poll, while seen keeps every one that
        // has been visible at some time. When the celebration appears, afloat describes that very
        // moment and must be empty: the prizes have to be gone first.
        afloat.clear();
        for (const RewardUIMono* prize : Get<PathSceneProvider>().Root()->Owner().FindAllInChildren<RewardUIMono>()) {
          const bool isSeen = prize->AlphaAnimation->Owner().Find<Engine::CanvasGroup>()->Alpha > 0.5f;
          if (isSeen) afloat.insert(prize->Owner().InstanceId());
        }
        seen.insert(afloat.begin(), afloat.end());
        return Player.Shown("CompletedCollection") != nullptr;
      },
      "the celebration");
  EXPECT_EQ(seen.size(), 4) << "supply, energy and two cards";
  EXPECT_THAT(afloat, testing::IsEmpty());

  std::set<std::string> paid;
  for (int set = 0; set < 2; ++set) {
    // Going up three parents from the mark of the missing card leads to its tile, the part that
    // the clip enlarges. The mark must still be there when the growth begins and be gone once the
    // button appears.
    const Engine::Object& lastCard = *Player.Wait("CompletedCollection/Missing").Parent()->Parent()->Parent();
    Player.WaitUntil([&] { return lastCard.Local().Scale.X > 1; }, "its clip");
    EXPECT_TRUE(Player.Shown("CompletedCollection/Missing")) << "it lights up after that";
    Player.Wait("CompletedCollection/Collect");
    EXPECT_FALSE(Player.Shown("CompletedCollection/Missing"));
    Player.Frames(40);
    paid.insert(Player.TextOf("RewardsRoot"));
    // The first set is left with the back key and the second with the button. Both ways have to
    // claim the reward.
    set == 0 ? Player.Back() : Player.Click("CompletedCollection/Collect");
    Player.WaitUntilGone("CompletedCollection/Collect");
  }
  Settle();
  // A sorted set makes the check independent of which collection is shown first.
  EXPECT_THAT(paid, testing::ElementsAre(HasSubstr("1,000"), HasSubstr("1,600")));
  EXPECT_EQ(Counter("energy"), energy + 5 + 8) << "the chest gives back what the roll has cost";
  // Claiming a set of finds uses up its cards, so it can be completed again.
  EXPECT_EQ(
      CollectionHelper::GetCollectionItemsCollectedCount(User().GetCollection("finds_pockets").Description, User()), 0);
}

TEST_F(AlbumTest, ARecycledRowFollowsOnlyItsOwnCollection) {
  OpenFromMenu("CollectionItemsButton");
  // The row is remembered as an object and not by its name, because scrolling may give the same
  // object to another collection.
  const Engine::Object* const firstRow = &Player.Wait("finds_pockets");
  EXPECT_THAT(Player.TextOf("finds_wardrobe/TitleLabel"), HasSubstr("from boss 4 on"));
  for (int pull = 0; pull < 3; ++pull) Player.Drag("CollectionList/Scroll", {0, 800});
  Player.Frames(30);
  // The rest proves something only if the row has really left the view, so the test stops here
  // otherwise.
  ASSERT_FALSE(Player.Shown("finds_pockets"));
  Player.Wait("finds_explorer");
  for (int pull = 0; pull < 3; ++pull) Player.Drag("CollectionList/Scroll", {0, -800});
  Player.Frames(30);
  EXPECT_TRUE(firstRow->IsActiveInScene());

  // This collection has been scrolled out of view again. If the row that showed it still listened
  // to it, its 7/1 would now turn up in the list.
  User().GetCollectionItem("finds_explorer_1").AddCopies(7);
  User().GetCollectionItem("finds_pockets_2").AddCopies(3);
  EXPECT_THAT(Player.TextOf("CollectionList/Scroll"), testing::Not(HasSubstr("7/1")));
  EXPECT_THAT(Player.TextOf("finds_pockets/Tile2"), HasSubstr("3/1"));
}

}  // namespace

}  // namespace Zendrik::Game
