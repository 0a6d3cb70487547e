/*
 * Plays the store as a player would: the tests start a game, press controls by their on-screen
 * paths, wait for texts to appear and then check counters, offers and reports. Time is moved by
 * hand with Play.Pass, so limits and timers can be crossed in one run. Purchases go through the
 * local shop dialog and a reward screen, and many tests finish by comparing the client's state
 * with the server's. The last test feeds a price presenter directly instead of pressing through
 * the store.
 */
#include "Engine/Content/Assets.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Text/Localization.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/Prices/StructuralPrices.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Store/Offers/OffersModel.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Features/Store/Prices/PriceViews.h"
#include "Zendrik.Scripts/Features/Store/Screen/StoreScreen.h"
#include "Zendrik.Scripts/Features/Store/ShopBadges.h"
#include "Zendrik.Scripts/Features/Store/Tests/StoreTest.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/Screens/SpawnView.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;

TEST_F(StoreTest, BannersAreInTheOrderOfTheirPricesAndComeAndGoWithTheirOffers) {
  Start();
  Player.Click("ShopButton");
  const StoreBannersViewModel& banners = Get<StoreScreenNViewModel>().Banners;
  // The pause lets the scroll settle before the offer in view is read. That offer is dereferenced,
  // so some banner must be in view.
  const auto swipe = [&](float units) {
    Player.Drag("StoreScreen/Scroll", {units, 0});
    Player.Frames(25);
    return banners.OfferInView.Value()->Id();
  };
  Player.Wait("daily_deal_1/Limit=Left: 2/2");
  EXPECT_THAT(banners.Dots.Value(), testing::ElementsAre(OfferDotType::On, OfferDotType::Off, OfferDotType::Gift));
  // The first banner has nothing before it, so a long drag back stays there, and a drag of 60 is
  // too short to turn the page.
  EXPECT_EQ(swipe(400), "daily_deal_1");
  EXPECT_EQ(swipe(-60), "daily_deal_1");

  Player.Click("daily_deal_1/PayButton");
  Player.Click("LocalShopDialog/Pay");
  Player.Wait("RewardScreen");
  // The reward screen is still up, so the shown amount has not moved yet; it becomes 1,000 after
  // collecting.
  EXPECT_EQ(Player.TextOf("SupplyItem/Value"), "0");
  Collect();
  Player.Wait("SupplyItem/Value=1,000");
  Player.Wait("daily_deal_1/Limit=Left: 1/2");
  // This second purchase uses up the limit of 2, so the banner goes and builder_bundle takes its
  // place in view.
  Player.Click("daily_deal_1/PayButton");
  Pay();
  EXPECT_FALSE(Player.Shown("daily_deal_1"));
  EXPECT_EQ(banners.OfferInView.Value()->Id(), "builder_bundle");
  EXPECT_EQ(swipe(-400), "store_gift");
  // The gift is the last banner, so a further swipe stays on it.
  EXPECT_EQ(swipe(-400), "store_gift");

  const Property<int>& gifts = Get<StoreOfferGiftsModel>().AvailableGifts;
  EXPECT_EQ(gifts.Value(), 1);
  const std::int64_t supply = Has("supply");
  // The place is found once, so the second press lands on the same point whatever the first did to
  // the button. The supply must grow by 200 once, not by 400.
  const Vector2 gift = *Player.PlaceToPress(Player.Wait("store_gift/PayButton"));
  Player.ClickAt(gift);
  Player.ClickAt(gift);
  Collect();
  EXPECT_EQ(Has("supply"), supply + 200);
  EXPECT_EQ(gifts.Value(), 0);
  Player.Wait("store_gift/Timer=Next in 3h 59m");

  // Two days renew the limit and the gift while the deal stays the same; one more day puts
  // daily_deal_2 in its place.
  Play.Pass(48h);
  Player.Wait("daily_deal_1/Limit=Left: 2/2");
  EXPECT_EQ(gifts.Value(), 1);
  Play.Pass(24h);
  Player.Wait("daily_deal_2");
  EXPECT_FALSE(Player.Shown("daily_deal_1"));
  Player.Click("StoreScreen/Close");
  Player.WaitUntilGone("StoreScreen");
  ExpectEqualStates();
}

TEST_F(StoreTest, TheFirstPurchaseOfAnItemHasItsBonusAndAnItemThatCanNotBeHadIsHidden) {
  Start();
  Player.Click("ShopButton");
  Player.Wait("energy_pack_2/FirstPurchaseCounterTxt=130");
  Player.Click("energy_pack_2/BuyButton");
  Pay();
  // The bonus is used up per item: buying energy_pack_2 leaves the one on energy_pack_1.
  EXPECT_FALSE(Player.Shown("energy_pack_2/Bonus"));
  EXPECT_TRUE(Player.Shown("energy_pack_1/Bonus"));

  Set("bosses_defeated", 1);
  Player.Wait("supply_pack_1/CounterTxt=1,100");
  ASSERT_TRUE(Engine::Localization::SetLanguage("de"));
  // The grouping mark follows the language, while the first purchase text has no mark at all.
  Player.Wait("supply_pack_1/CounterTxt=1.100");
  Player.Wait("supply_pack_1/FirstPurchaseCounterTxt=1100");
  // Texts awaited elsewhere, such as 1,000, use the English comma, so the language is put back.
  Engine::Localization::SetLanguage("en");
  Set("store_open", 0);
  Player.WaitUntilGone("energy_pack_1");
  Set("store_open", 1);
  Player.Wait("energy_pack_1");
}

TEST_F(StoreTest, ItSellsFromTheMenuInTheBaseAndOnTheMap) {
  StartAt = "board+store+menu+base+map";
  Start();
  // Expects the store to be open already and leaves it closed, so that it can be called after any
  // way in. More than 60 energy is accepted as well.
  const auto buy = [&] {
    const std::int64_t energy = Has("energy");
    Player.Click("energy_pack_1/BuyButton");
    Pay();
    EXPECT_GE(Has("energy"), energy + 60);
    Player.Back();
    Player.WaitUntilGone("StoreScreen");
    Player.Frames(15);
  };
  Player.Wait("MoreNotifyView/CounterText=1");
  Player.Frames(15);
  Player.Click("OpenMenuButton");
  Player.Frames(15);
  Player.Click("StoreButton");
  buy();
  for (const char* way : {"FlaggedGlobalMapButton", "ShelterButton"}) {
    SCOPED_TRACE(way);
    const Engine::Scope* const board = &Scope();
    Player.Click(way);
    // A new scope is not enough: the state machine must also have finished switching before the
    // scene is used.
    Player.WaitUntil([&] { return &Scope() != board && !Get<GameStateMachineModel>().IsSwitchingState(); },
                     "the other scene");
    EXPECT_FALSE(Player.Shown("OffersPanel"));
    Player.Frames(30);
    Player.Click("SupplyPill");
    buy();
    // Going back to the board is needed because the next way starts from a button there.
    Player.Back();
    Player.Wait("ShopButton");
    Player.Frames(30);
  }
  ExpectEqualStates();
  // One purchase came from the menu and one from each of the two other scenes.
  EXPECT_EQ(Reported("shop", "energy_pack_1"), 3);
}

TEST_F(StoreTest, CardsThatAreBoughtInTheInventoryAreOpenedThere) {
  StartAt = "board+store+albums+inventory";
  Start();
  Player.Frames(15);
  Player.Click("OpenInventoryButton");
  Player.WaitUntilGone("ShopButton");
  Player.Frames(60);
  Player.Click("SupplyPill");
  Player.Wait("card_bundle");
  Player.Drag("StoreScreen/Scroll", {-400, 0});
  Player.Click("card_bundle/PayButton");
  Player.Click("LocalShopDialog/Pay");
  // A plain click, since Collect() would wait for the reward screen to go and miss the change
  // between the screens measured below.
  Player.Click("RewardScreen/Collect");
  float least = 1;
  Player.WaitUntil(
      [&] {
        // The share of the store that shines through both screens. With each at alpha 0.5 it is
        // 0.5 * 0.5 = 0.25, so the cover is 0.75, which would fail the limit of 0.8. With neither
        // shown the cover is 0.
        float light = 1;
        for (const char* name : {"RewardScreen", "PackScreen"}) {
          if (const Engine::Object* screen = Player.Shown(name))
            light *= 1 - screen->Find<Engine::CanvasGroup>()->Alpha;
        }
        least = std::min(least, 1 - light);
        return Player.Shown("PackScreen/Collect") != nullptr;
      },
      "the cards");
  EXPECT_GT(least, 0.8f) << "the store flashes between the prize and its cards";
  Collect("PackScreen");
  Close("StoreScreen");
  ExpectEqualStates();
}

TEST_F(StoreTest, ACounterTellsWhatTheCardsOfAPurchaseHaveCompleted) {
  StartAt = "board+store+albums";
  Start();
  // Whichever card comes, its page is full; the album is not.
  ChangeClientAndServer([](Shared::IUser& user) {
    // Cards with the camp_ prefix gain no copies, which keeps the album short of complete.
    for (auto&& [card, data] : user.CollectionItems()) data.AddCopies(card.Id().starts_with("camp_") ? 0 : 1);
  });
  Player.Click("SupplyPill");
  Player.Wait("card_bundle");
  Player.Drag("StoreScreen/Scroll", {-400, 0});
  // The prize is left once by its button and once by going back; the cards must follow either way.
  for (const bool isCollected : {true, false}) {
    SCOPED_TRACE(isCollected);
    const std::string before = NumberFormatter::AsLargeReward(Has("supply"));
    Player.Click("card_bundle/PayButton");
    Player.Click("LocalShopDialog/Pay");
    Player.Wait("RewardScreen/Collect");
    isCollected ? Player.Click("RewardScreen/Collect") : Player.Back();
    Player.WaitUntilGone("RewardScreen");
    Collect("PackScreen");
    Player.Wait("EventRewardScreen");
    // The counter has already grown here, but the display keeps the old amount until the prize is
    // collected.
    EXPECT_EQ(Player.TextOf("SupplyItem/Value"), before);
    const std::string after = NumberFormatter::AsLargeReward(Has("supply"));
    // Both are rounded texts, so a gain too small to show would make the wait below pass at once.
    ASSERT_NE(after, before);
    Player.Run("pressing EventRewardScreen/Collect\nuntil SupplyItem/Value=" + after);
  }
}

TEST_F(StoreTest, APackGivesWayToTheConnectionDialogAndItsLimitBeginsAnewAfterAPause) {
  StartWithOffers();
  Player.Click("flash_pack/OfferButton");
  Player.Wait("UniversalPromotionScreen");
  // Raising the event by hand takes the place of a real loss of connection.
  Get<IConnectionTimeoutController>().OnDialogShow.Raise();
  Player.WaitUntilGone("UniversalPromotionScreen");

  Player.Click("flash_pack/OfferButton");
  Player.Click("UniversalPromotionScreen/BuyButton");
  Pay();
  ExpectEqualStates();
  // The next start falls between two sales.
  Quit();
  // The time passes while the game is closed, so the offer's end has to be worked out at the
  // start.
  Play.Pass(7h);
  Start();
  EXPECT_FALSE(Player.Shown("flash_pack"));
  ExpectEqualStates();
  Play.Pass(1h);
  Player.Wait("flash_pack");
  // The purchase made before the pause no longer counts against the new sale.
  EXPECT_EQ(User().GetOffer("flash_pack").BoughtAmount.Value(), 0);
}

TEST_F(StoreTest, TheStarterPackTellsItsTimeAndGoesWhenThatIsUp) {
  StartWithOffers();
  EXPECT_THAT(Player.TextOf("starter_pack"), testing::HasSubstr("23h"));
  Player.Click("starter_pack/OfferButton");
  Player.Wait("StarterPromotionScreen");
  EXPECT_THAT(Player.TextOf("StarterPromotionScreen"), testing::HasSubstr("23h"));
  // Less than a day was left, so this runs past the end while the screen is open; both it and the
  // button must go.
  Play.Pass(24h);
  Player.WaitUntilGone("StarterPromotionScreen");
  EXPECT_FALSE(Player.Shown("starter_pack"));
}

TEST_F(StoreTest, BothChainsAreBoughtInTurnToTheirEnds) {
  StartWithOffers();
  for (const auto& [chain, screen] :
       {std::pair("treasure_trail", "SmallEndlessPromotion"), std::pair("supply_tower", "BigEndlessPromotion")}) {
    const std::vector<std::string>& offers = User().Metadata().OfferCollections.Get(chain).OfferIds;
    // Finds the button anew at each call, so no pointer is kept while the chain moves on.
    const auto buyButton = [&](const std::string& offer) {
      return Player.Wait(offer + "/Click").Find<Engine::Button>();
    };
    Player.Click(chain + std::string("/OfferButton"));

    // Neither a locked card nor another purchase moves it.
    buyButton(offers[2])->Clicked.Raise();
    // The purchase is not awaited, because it needs the dialog that Pay() presses next.
    Forget(Get<PaymentFacade>().Buy(User().Metadata().Offers.Get("builder_bundle")));
    Pay();
    Player.Frames(20);
    EXPECT_TRUE(Player.Shown(offers[0]));

    for (const std::string& offer : offers) {
      Player.WaitUntil([&] { return buyButton(offer)->IsInteractable(); }, offer);
      // Y grows upwards: the card's top edge may touch the lower edge of the rule but not pass it.
      EXPECT_LE(Player.Wait(offer).Rectangle()->ScreenArea().Max.Y,
                Player.Wait(screen + std::string("/Rule")).Rectangle()->ScreenArea().Min.Y)
          << offer << " covers the words above it";
      Player.Click(offer + "/Click");
      // A free offer opens no shop dialog and goes straight to its reward.
      User().Metadata().Offers.Get(offer).StoreProduct == "free" ? Collect() : Pay();
      EXPECT_EQ(User().GetOffer(offer).BoughtAmount.Value(), 1) << offer;
    }
    // The last card can be pressed while it goes.
    Player.WaitUntil(
        [&] {
          // Presses again at each check until the screen goes. The comparison of states and the
          // payment counts below would show a second purchase.
          if (Player.Shown(offers.back() + "/Click")) buyButton(offers.back())->Clicked.Raise();
          return !Player.Shown(screen);
        },
        "the chain's end");
    EXPECT_FALSE(Player.Shown(chain));
    ExpectEqualStates();
  }
  // Reports arrive later than the purchases, so the counts are read after one of the last chain's
  // lines is there.
  Player.WaitUntil([&] { return Reported("payments", "supply_tower_1") > 0; }, "the collector to hear");
  for (const char* paid : {"treasure_trail_2", "treasure_trail_5", "supply_tower_1"})
    EXPECT_EQ(Reported("payments", paid), 1) << paid;
  Play.Pass(24h);
  Player.Wait("treasure_trail/OfferButton");
}

TEST_F(StoreTest, UnseenOffersComeUpOnceAndNoneThatHasRunOut) {
  StartWithOffers();
  Player.Click("treasure_trail/OfferButton");
  Close("SmallEndlessPromotion");
  EXPECT_FALSE(Player.Shown("treasure_trail/Unseen"));
  EXPECT_TRUE(Player.Shown("flash_pack/Unseen"));

  // Three have their turn at each arrival, and a roll waits for them.
  Restart();
  IDiceRollProvider& dice = Get<IDiceRollProvider>();
  dice.EnableAuto();
  Player.Wait("StarterPromotionScreen");
  // The flash pack's sale ends while it waits for its turn, so the tower comes next instead.
  Play.Pass(6h);
  Close("StarterPromotionScreen");
  Player.Wait("BigEndlessPromotion");
  EXPECT_FALSE(Player.Shown("flash_pack"));
  EXPECT_FALSE(dice.IsExecuting());
  Close("BigEndlessPromotion");
  Player.WaitUntil([&] { return dice.IsExecuting(); }, "a roll");
  dice.DisableAuto();
  // The next day brings the convoy in place of the tower, and at this hour no other pack.
  Play.Pass(16h);
  Restart();
  Player.Wait("UniversalPromotionScreen/Title=The convoy");
  EXPECT_FALSE(Player.Shown("supply_tower"));
  Player.Back();
  // This makes 24 hours since the start, when the flash pack is on sale again with its full limit.
  Play.Pass(2h);
  Player.Click("flash_pack/OfferButton");
  Player.Wait("UniversalPromotionScreen/Limit=Left: 3/3");
  // The sale ends with its screen open; the screen must close by itself and leave the shop button
  // free to press.
  Play.Pass(6h);
  Player.WaitUntilGone("UniversalPromotionScreen");
  Player.Click("ShopButton");
  Player.Wait("StoreScreen");
}

TEST_F(StoreTest, TheStoreIsSilentUntilItOpensWithAPresentAndHasAnotherAfterDaysAway) {
  StartAt = "board";
  Start();
  Player.Click("SupplyPill");
  Player.Frames(10);
  EXPECT_FALSE(Player.Shown("StoreScreen") || Player.Shown("ShopButton"));
  // Even running out of energy must not bring up an offer while the store is closed.
  Set("energy", 0);
  Player.Click("DiceButton");
  Player.Frames(30);
  EXPECT_FALSE(Player.Shown("SituationalPromotion"));

  Set("store_open", 1);
  Player.Wait("EventRewardScreen");
  Set("energy", 0);  // the present has some
  Collect("EventRewardScreen");
  Close("SituationalPromotion");
  Player.Wait("ShopButton/Alarm");
  EXPECT_EQ(Has("supply"), 250);
  Play.Pass(49h);
  Player.Frames(10);
  EXPECT_EQ(Has("supply"), 250) << "it is for entering the game";
  ExpectEqualStates();

  Restart();
  Collect("EventRewardScreen");
  Restart();
  // The first restart after the days away gives 500, making 250 + 500 = 750; the second, with no
  // time between, must add nothing.
  Player.Frames(10);
  EXPECT_EQ(Has("supply"), 750);
  ExpectEqualStates();
}

TEST_F(StoreTest, APriceShowsItsPartsAndWhetherTheyCanBePaid) {
  Start();
  const auto source = Engine::Assets::Current().Load<Engine::Object>("PriceContainer");
  Player.WaitUntil([&] { return source.IsDone(); }, "the template");
  Engine::Object& row = *SpawnView(source, &ScreenContext::Current().Layers()[UILayerStackType::ForeLayer]);
  PriceContainerUIPresenter presenter(User());
  presenter.SetView(row.Find<UIView>());
  presenter.ShowView();

  // A composite inside a composite: its parts must appear in one row with the outer ones.
  const auto inner = std::make_shared<Shared::CompositePrice>();
  inner->Prices = {std::make_shared<Shared::CounterPrice>("energy", 5), Shared::Price::Free()};
  Shared::CompositePrice price;
  price.Prices = {std::make_shared<Shared::CounterPrice>("supply", 12'341), inner};
  presenter.Set(price, true, false);
  // 12,341 is shown rounded up, as 12.4K, so the price never looks lower than it is.
  EXPECT_EQ(Player.TextOf("PriceContainer"), "12.4K 5 FREE");
  const auto& supply = *Player.Wait("PriceContainer/Amount").Find<DataBinding::StateElementBase>();
  EXPECT_EQ(supply.State(), 0);
  // Exactly the price is enough, and the state changes without setting the price again.
  Set("supply", 12'341);
  EXPECT_EQ(supply.State(), 1);

  // Going from three parts to one must leave no old texts in the row.
  presenter.Set(*inner->Prices[0], false, false);
  EXPECT_EQ(Player.TextOf("PriceContainer"), "5");
  // A counter price of zero reads 0, unlike Price::Free(), which reads FREE.
  const Shared::CounterPrice nothing("energy", 0);
  presenter.Set(nothing, false, false);
  EXPECT_EQ(Player.TextOf("PriceContainer"), "0");
}

}  // namespace
}  // namespace Zendrik::Game
