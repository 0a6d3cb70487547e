/*
 * Plays purchases through the game's own screens and through PaymentFacade, against a local shop
 * and a local game server, and checks what the player ends up with. A typical test starts the
 * game, waits for the prices, buys, answers the shop's dialog, and then compares the counters, the
 * orders in ShopLedger and the receipt on the server's copy of the player. Failures are staged
 * through Play.Services, whose settings stay in force until the test takes them back. The last
 * tests look at the offers themselves: which ones give nothing, what they are worth, and which one
 * is chosen for a player who runs short.
 */
#include "LocalGame/RandomMoves.h"
#include "LocalServer/Shop/ShopLedger.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Features/Store/Payments/OfferGoods.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Features/Store/Promotions/ShowPromotionUtility.h"
#include "Zendrik.Scripts/Features/Store/Promotions/SituationalPromotion.h"
#include "Zendrik.Scripts/Features/Store/Screen/StoreScreen.h"
#include "Zendrik.Scripts/Features/Store/Tests/StoreTest.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"

namespace Zendrik::Game {
namespace {

using namespace std::literals;

// The rows share one session and run in order, so each one starts from what the row before has
// left behind. That is why the amounts are compared with those just before the purchase, and not
// with fixed totals.
TEST_F(StoreTest, EveryScreenThatSellsGrantsOnceAndReportsOnce) {
  StartWithOffers();
  const struct {
    const char* Offer;
    std::function<void()> Reach;
    const char* Button;
    // 0 marks an offer that sells energy. Its supply must then stay as it was, and the energy is
    // checked instead.
    std::int64_t Supply;
    // The screen to close after the sale, so that the next row can reach its button. The first row
    // leaves the store open on purpose, because the second one drags its scroll view.
    const char* Closes;
  } sales[] = {
      {"energy_pack_1", [&] { Player.Click("SupplyPill"); }, "energy_pack_1/BuyButton", 0, nullptr},
      {"builder_bundle",
       [&] { Player.Run("drag StoreScreen/Scroll -400 0\nframes 25\ndrag StoreScreen/Scroll -400 0"); },
       "builder_bundle/PayButton", 24'000, "StoreScreen"},
      {"starter_pack", [&] { Player.Click("starter_pack/OfferButton"); }, "StarterPromotionScreen/BuyButton", 2500,
       nullptr},
      {"convoy_pack", [&] { Play.Pass(16h), Player.Click("convoy_pack/OfferButton"); },
       "UniversalPromotionScreen/BuyButton", 25'000, nullptr},
      {"supply_refill_2",
       [&] {
         // The price is 2501 above what the player has, whatever that is by now. A lack of 2500
         // would still be covered by supply_refill_1, so one more leads to supply_refill_2 with
         // its 8500.
         Get<ShowPromotionUtility>().TryShowPromotion(
             Shared::CounterPrice("supply", Has("supply") + 2501).Check(User()));
       },
       "SituationalPromotion/Buy", 8500, nullptr},
      {"energy_refill_1", [&] { Set("energy", 0), Player.Click("DiceButton"); }, "SituationalPromotion/Buy", 0,
       nullptr},
  };
  for (const auto& sale : sales) {
    SCOPED_TRACE(sale.Offer);
    sale.Reach();
    // Read after Reach, which may change the amounts itself. The last row sets the energy to 0, so
    // it has to end with exactly 150.
    const std::int64_t supply = Has("supply"), energy = Has("energy");
    Player.Click(sale.Button);
    Pay();
    EXPECT_EQ(Has("supply"), supply + sale.Supply);
    if (sale.Supply == 0) {
      EXPECT_EQ(Has("energy"), energy + (sale.Offer == "energy_pack_1"sv ? 120 : 150));
    }
    if (sale.Closes) Close(sale.Closes);
    ExpectEqualStates();
  }
  EXPECT_FALSE(Player.Shown("SituationalPromotion"));
  EXPECT_FALSE(Player.Shown("starter_pack"));
  // Reports reach the collector some time after the purchase. Waiting for the last sale keeps the
  // count below from coming too early, and the count then shows that no sale was reported twice.
  Player.WaitUntil([&] { return Reported("payments", "energy_refill_1") > 0; }, "the collector to hear");
  for (const auto& sale : sales) EXPECT_EQ(Reported("payments", sale.Offer), 1) << sale.Offer;
}

TEST_F(StoreTest, WhatIsBoughtOrTappedAtAForkIsShownAtOnceAndNothingElse) {
  Start();
  // The game is closed while the moves are made directly on the server's player. They go on until
  // path_direction is negative, and the next start finds the player at the fork, with the choice
  // of ways on the screen.
  Quit();
  LocalGame::RandomMoves moves(1, LocalGame::RandomMoves::Bets::Lowest);
  Shared::IUser& user = ServerUser();
  while (user.GetCounter("path_direction").Amount() >= 0) moves.Choose(user)->Make(user);
  Start();
  Player.Wait("RightWay/Go");
  // The reward screen has to come up although the fork is still waiting for an answer, and the
  // fork must still be there afterwards. Three rounds show that one purchase doesn't block the
  // next.
  for (int time = 0; time < 3; ++time) {
    SCOPED_TRACE(time);
    Player.Click("SupplyPill");
    Player.Click("energy_pack_1/BuyButton");
    Player.Click("LocalShopDialog/Pay");
    Player.Wait("RewardScreen");
    Collect();
    Close("StoreScreen");
    EXPECT_TRUE(Player.Shown("RightWay/Go"));
  }

  Set("rolls_made", 48);
  Player.Wait("treasure_trail/OfferButton");
  Player.Frames(30);
  // The place is noted before the first tap, because the second one must land on the same spot
  // even if the promotion already covers the button. Two taps may open only one promotion, so
  // after a single Close none is left.
  const Vector2 icon = *Player.PlaceToPress(*Player.Shown("treasure_trail/OfferButton"));
  Player.ClickAt(icon);
  Player.ClickAt(icon);
  Close("SmallEndlessPromotion");
  Player.Frames(30);
  // The others come up by themselves, and wait for that.
  for (const char* screen : {"SmallEndlessPromotion", "StarterPromotionScreen"}) EXPECT_FALSE(Player.Shown(screen));
  // Choosing a way ends the fork, and only then may the promotion that held back come up by
  // itself.
  Player.Click("RightWay/Go");
  Player.Wait("StarterPromotionScreen");
}

TEST_F(StoreTest, APaymentThatDoesNotGoThroughChangesNothing) {
  Start();
  PaymentFacade& payments = Get<PaymentFacade>();
  Player.WaitUntil([&] { return payments.WaitInitialized().IsCompleted(); }, "the prices");
  const auto buy = [&](std::string_view offer) { return payments.Buy(User().Metadata().Offers.Get(offer)); };
  // Waits for the purchase and turns its result into one text: the name of the error, or "ok" if
  // it went through.
  const auto outcome = [&](const Awaiter<PurchaseResult>& purchase) {
    Player.WaitUntil([&] { return purchase.IsCompleted(); }, "the purchase to end");
    return purchase.GetResult().IsLeft() ? purchase.GetResult().AsLeft() : "ok";
  };
  // Three ways to leave the dialog without paying. Told is part of the text that the dialog shows
  // before it closes, or null if it closes without a word.
  const struct {
    std::function<void()> End;
    const char *Failure, *Told;
  } ways[] = {
      {[&] { Player.Click("LocalShopDialog/Cancel"); }, "error_cancel_purchase", nullptr},
      {[&] { Player.Back(); }, "error_cancel_purchase", nullptr},
      {[&] { Player.Click("LocalShopDialog/Fail"); }, "error_unknown", "has failed"},
  };
  for (const auto& [end, failure, told] : ways) {
    const Awaiter<PurchaseResult> purchase = buy("builder_bundle");
    Player.Wait("LocalShopDialog/Price=9.99 USD");
    // Only one purchase can be under way. The second one is refused while the dialog of the first
    // is open, and the first must still end in its own way afterwards.
    EXPECT_EQ(outcome(buy("store_gift")), "error_already_paying");
    end();
    // After a failure, the dialog stays until the player has read it. The button to pay is gone by
    // then, so the same dialog can't be paid a second time.
    if (told) {
      Player.Wait("LocalShopDialog/Ok");
      EXPECT_THAT(Player.TextOf("LocalShopDialog/Failure"), testing::HasSubstr(told));
      EXPECT_FALSE(Player.Shown("LocalShopDialog/Pay"));
      Player.Click("LocalShopDialog/Ok");
    }
    EXPECT_EQ(outcome(purchase), failure);
    Player.WaitUntilGone("LocalShopDialog");
  }
  EXPECT_EQ(outcome(buy("starter_pack")), "error") << "it is not due, and the shop is not asked";
  Player.Click("UniversalConfirmPopup/OkButton");
  // Five kinds of refusal lie behind us by now, and none of them may have granted anything.
  EXPECT_EQ(Has("supply"), 0);
  ExpectEqualStates();

  // What was paid while the shop was away comes later, and is not paid twice.
  const Awaiter<PurchaseResult> early = buy("builder_bundle");
  Player.Wait("LocalShopDialog");
  // The player pays, but the request gets 503. The dialog promises the goods for later, and yet
  // the purchase ends with an error, because nothing has been granted so far.
  Play.Services.Http.AnswerWith = {503, ""};
  Player.Click("LocalShopDialog/Pay");
  Player.Wait("LocalShopDialog/Ok");
  EXPECT_THAT(Player.TextOf("LocalShopDialog/Failure"), testing::HasSubstr("the goods come"));
  Player.Click("LocalShopDialog/Ok");
  EXPECT_EQ(outcome(early), "error_unknown");
  Player.WaitUntilGone("LocalShopDialog");
  // The first order is still open, so this dialog has only a message to confirm, and the purchase
  // ends without a new payment.
  const Awaiter<PurchaseResult> late = buy("builder_bundle");
  Player.Click("LocalShopDialog/Ok");
  EXPECT_EQ(outcome(late), "error_pending_order");
  EXPECT_EQ(Has("supply"), 0);
  // Here the state is a number, while a real answer has a text such as "paid". The open order has
  // to outlast this answer too. Once real answers come again, it is delivered a single time:
  // 24'000 supplies, not 48'000.
  Play.Services.Http.AnswerWith = {200, R"({"state": 7})"};
  Player.Frames(Player.FramesOf(20));
  Play.Services.Http.AnswerWith.reset();
  Collect();
  EXPECT_EQ(Has("supply"), 24'000);

  // The answer to the order is lost, and it is sent again.
  const Awaiter<PurchaseResult> purchase = buy("builder_bundle");
  Player.Wait("LocalShopDialog");
  // From here on the order arrives, but its answer doesn't. The goods come all the same, so the
  // reward screen is up while the purchase itself is still waiting.
  Play.Services.Http.AnswersHalf = true;
  Player.Click("LocalShopDialog/Pay");
  Player.Wait("RewardScreen");
  EXPECT_FALSE(purchase.IsCompleted());
  Collect();
  // Even with the goods collected, the purchase counts as under way until its answer has come, and
  // so it blocks another one.
  EXPECT_EQ(outcome(buy("energy_pack_1")), "error_already_paying");
  Play.Services.Http.AnswersHalf = false;
  EXPECT_EQ(outcome(purchase), "ok");
  // One order from the late delivery and one from this purchase. Sending the order again must not
  // add a third, and 2 * 24'000 gives the 48'000 below.
  EXPECT_EQ(Play.Services.Room.Peek<LocalServer::ShopLedger>().Orders.size(), 2u);
  EXPECT_EQ(Has("supply"), 48'000);
}

TEST_F(StoreTest, NobodyHearsThatNothingWasPaidWhileTheGoodsAreOnTheirWay) {
  Start();
  Player.WaitUntil([&] { return Get<PaymentFacade>().WaitInitialized().IsCompleted(); }, "the prices");
  const auto buy = [&] { return Get<PaymentFacade>().Buy(User().Metadata().Offers.Get("builder_bundle")); };
  // Tries to buy what is not available. The ten frames after the refusal give a popup the time to
  // appear, so that the caller can check whether there is one.
  const auto buyInVain = [&] {
    const Awaiter<PurchaseResult> purchase = buy();
    Player.WaitUntil([&] { return purchase.IsCompleted(); }, "the refusal");
    EXPECT_EQ(purchase.GetResult().AsLeft(), "error");
    Player.Frames(10);
  };
  const Awaiter<PurchaseResult> paid = buy();
  Player.Wait("LocalShopDialog/Pay");
  // The client takes this answer for a payment and the purchase ends well, but the order hasn't
  // reached the server. So the goods stay on their way until the test hands over a receipt.
  Play.Services.Http.AnswerWith = {200, R"({"state": "paid"})"};  // and the game server hasn't heard of it
  Player.Click("LocalShopDialog/Pay");
  Player.WaitUntil([&] { return paid.IsCompleted(); }, "the payment");
  ASSERT_TRUE(paid.GetResult().IsRight());
  // Makes the next purchase fail with "error". Without this, the refusal that the test is about
  // would not come up.
  ServerUser().GetProduct("builder_bundle").IsAvailable.SetValue(false);
  buyInVain();
  EXPECT_FALSE(Player.Shown("UniversalConfirmPopup"));

  Shared::ProductPurchasedEventData receipt;
  receipt.ProductId.SetValue("builder_bundle");
  receipt.Receipt.OfferId.SetValue("builder_bundle");
  // The server made no receipt, since it knows of no order. So the test puts one into the server's
  // copy of the player and also raises the event that brings it to the client.
  ServerUser().GetProduct("builder_bundle").Receipt.Set(receipt.Receipt);
  Get<Shared::ClientEvents>().ProductPurchased.Handler.Raise(receipt);
  Collect();
  EXPECT_EQ(Has("supply"), 24'000);
  // The same refusal as before, but now the goods have arrived, and the player is told about it.
  buyInVain();
  EXPECT_TRUE(Player.Shown("UniversalConfirmPopup"));
}

TEST_F(StoreTest, AReceiptForAProductThatIsGoneHoldsUpNoOther) {
  Player.ExpectsErrors = true;
  Start();
  Shared::ProductPurchasedEventData receipt;
  receipt.ProductId.SetValue("pack_of_last_year");
  Get<Shared::ClientEvents>().ProductPurchased.Handler.Raise(receipt);
  // Exactly one error, and it names the product. The purchase after it shows that the unknown
  // receipt hasn't blocked the handling of later ones.
  EXPECT_THAT(Player.Errors, testing::ElementsAre(testing::HasSubstr("pack_of_last_year")));

  Player.WaitUntil([&] { return Get<PaymentFacade>().WaitInitialized().IsCompleted(); }, "the prices");
  Forget(Get<PaymentFacade>().Buy(User().Metadata().Offers.Get("builder_bundle")));
  Pay();
  EXPECT_EQ(Has("supply"), 24'000);
}

TEST_F(StoreTest, WithoutAShopTheGameGoesOnAndNothingIsSold) {
  Player.ExpectsErrors = true;
  // The shop fails in two ways: it gives no answer of use, or it answers with 200 and a price list
  // whose entry is a plain number.
  for (const LocalServer::HttpAnswer& answer : {LocalServer::HttpAnswer{503, ""}, {200, R"({"energy_pack_1": 7})"}}) {
    SCOPED_TRACE(answer.Body);
    Launch();
    Player.WaitUntil([] { return SessionScope() != nullptr; }, "the session");
    // Set before the game is ready to play, so that the first request for the prices already meets
    // it.
    Play.Services.Http.AnswerWith = answer;
    WaitUntilPlaying();
    Player.Click("ShopButton");
    Player.Click("energy_pack_1/ButtonTxt=Unavailable");
    Player.Click("UniversalConfirmPopup/OkButton");
    EXPECT_FALSE(Player.Shown("LocalShopDialog"));
    // An offer that is refused without prices makes the facade ask the shop once more. The bad
    // answer still stands, so this attempt ends with "not_initialized".
    const Awaiter<PurchaseResult> gift = Get<PaymentFacade>().Buy(User().Metadata().Offers.Get("store_gift"));
    Player.WaitUntil([&] { return gift.IsCompleted(); }, "the shop to be asked again");
    EXPECT_EQ(gift.GetResult().AsLeft(), "not_initialized");
    Player.Click("UniversalConfirmPopup/OkButton");
    // Takes the errors out of the list, so that the second round starts with an empty one. The
    // shop has been asked more than once by now, so the list may hold further errors besides this
    // one.
    EXPECT_THAT(std::exchange(Player.Errors, {}), testing::Contains(testing::HasSubstr("OnInitializeFailed")));
    Close("StoreScreen");

    Play.Services.Http.AnswerWith.reset();
    // Opening the store is enough to recover. StoreScreenNViewModel::ShowPrices asks for the
    // prices again, then sorts the banners and renews the texts, without a restart of the game.
    Player.Click("ShopButton");
    Player.WaitUntil([&] { return Get<PaymentFacade>().WaitInitialized().IsCompleted(); },
                     "the shop to be asked again");
    EXPECT_FALSE(Player.Shown("energy_pack_1/ButtonTxt=Unavailable"));
    Player.Frames(1);
    EXPECT_EQ(Get<StoreScreenNViewModel>().Banners.OfferInView.Value()->Id(), "daily_deal_1") << "the cheapest";
    EXPECT_LT(Player.Wait("daily_deal_1").SiblingIndex(), Player.Wait("builder_bundle").SiblingIndex());
    Quit();
  }
}

TEST_F(StoreTest, AShopThatAnswersSlowlyHoldsNobodyUp) {
  Launch();
  // Holds back the answers to requests for the shop until it is cleared, so the prices are neither
  // there nor refused.
  Play.Services.Http.Holds = "/shop";
  WaitUntilPlaying();
  // The rest proves something only if the prices are really still missing at this point.
  ASSERT_FALSE(Get<PaymentFacade>().WaitInitialized().IsCompleted());
  Set("rolls_made", 48);
  Player.Click("treasure_trail/OfferButton");
  Player.Wait("treasure_trail_1/Cost");
  Close("SmallEndlessPromotion");
  Player.Click("DiceButton");
  Player.WaitUntil([&] { return Has("rolls_made") > 48; }, "the roll");

  const auto press = [&] { return Get<PaymentFacade>().Buy(User().Metadata().Offers.Get("store_gift")); };
  // The result is read without waiting. A purchase before the prices are known has to be refused
  // at once, and must not hang until the shop answers.
  EXPECT_EQ(press().GetResult().AsLeft(), "not_initialized");
  Player.Click("UniversalConfirmPopup/OkButton");
  Play.Services.Http.Holds.clear();
  Player.WaitUntil([&] { return Get<PaymentFacade>().WaitInitialized().IsCompleted(); }, "the prices");
  const Awaiter<PurchaseResult> gift = press();
  Player.WaitUntil([&] { return gift.IsCompleted(); }, "the gift");
  EXPECT_TRUE(gift.GetResult().IsRight());
}

TEST_F(StoreTest, AShopThatForgetsToAnswerDeliversOnceAndCanBeAskedAgain) {
  // The game's own shop, but nobody hears what it answers.
  struct SilentShop final : IShopSdk {
    explicit SilentShop(IShopSdk& shop) : Shop(shop) {}
    Awaiter<Products> FetchProducts(std::vector<std::string> ids) override {
      // Prices is not completed anywhere in this test, so whoever waits for it waits until they
      // give up.
      return KnowsPrices ? Shop.FetchProducts(std::move(ids)) : Prices.GetAwaiter();
    }
    Awaiter<Outcome> Purchase(std::string id, Customer customer) override {
      // The real purchase goes on, with its dialog and its goods, but its outcome is dropped. The
      // caller gets Answer instead, which is not completed either.
      Forget(Shop.Purchase(std::move(id), std::move(customer)));
      return Answer.GetAwaiter();
    }
    Awaiter<> DeliverPaid(Customer) override { return Framework::ToAsync(); }

    IShopSdk& Shop;
    bool KnowsPrices = false;
    Framework::Deferred<Products> Prices;
    Framework::Deferred<Outcome> Answer;
  };
  Start();
  SilentShop shop(Get<IShopSdk>());
  // A manager of the test's own, beside the one in the session, so that it can be given the silent
  // shop. The shop is declared first and is therefore destroyed last.
  PaymentsManager payments(User(), Get<Network::NetworkModel>(), Get<CommandManagerModel>(), shop);
  const auto end = [&](const auto& operation) {
    Player.WaitUntil([&] { return operation.IsCompleted(); }, "the operation to end");
  };
  // The patience of the test has to outlast the time after which the manager gives up on the
  // silent shop.
  Player.Patience = 200;
  Player.ExpectsErrors = true;
  end(payments.Init());
  EXPECT_THAT(std::exchange(Player.Errors, {}), testing::ElementsAre(testing::HasSubstr("no answer")));
  Player.ExpectsErrors = false;
  // Init can be repeated after it has failed. The second call gets the real prices, and the
  // purchases below need them.
  shop.KnowsPrices = true;
  end(payments.Init());

  // The supply expected after each round. The second round shows that a purchase without an answer
  // doesn't block the next one.
  for (const std::int64_t supply : {24'000, 48'000}) {
    const Awaiter<PurchaseResult> purchase = payments.Buy(User().Metadata().Offers.Get("builder_bundle"));
    Player.Wait("LocalShopDialog");
    // The time limit must not run out while the dialog is open, since the silence is then the
    // player's and not the shop's.
    Player.FramesFor(300);
    EXPECT_FALSE(purchase.IsCompleted()) << "the player is still reading";
    Pay();
    EXPECT_EQ(Has("supply"), supply);
    end(purchase);
    // The goods have been granted, but the manager hasn't heard how the payment ended, so it can't
    // report a success.
    EXPECT_EQ(purchase.GetResult().AsLeft(), "error_unknown");
  }
}

TEST_F(StoreTest, APurchaseIsGrantedOnceWhereverItIsCutShort) {
  Start();
  // Takes the player as a parameter because the client and the server each have their own copy,
  // and several cases depend on a receipt being pending on only one of them.
  const auto waits = [&](Shared::IUser& user) { return user.GetProduct("builder_bundle").Receipt.IsPending(); };
  const auto until = [&](const std::function<bool()>& moment) { Player.WaitUntil(moment, "the moment"); };
  std::int64_t supply = 0;
  const struct {
    const char *Name, *Button;
    // Brings the purchase to the moment in the name and interrupts it there. The supply is raised
    // only after this, so within Cut it is still the amount before the purchase.
    std::function<void()> Cut;
  } cases[] = {
      {"closed while it is pending", "PayLater",
       [&] {
         until([&] { return !Play.Services.Room.Peek<LocalServer::ShopLedger>().Orders.empty(); });
         Quit();
         // The order is known but not yet paid, so there is no receipt. The payment has to come
         // through while the game is closed.
         EXPECT_FALSE(waits(ServerUser()));
         Play.Pass(1min);
         Start();
       }},
      {"the line is cut before the receipt", "PayLater",
       [&] {
         until([&] { return !Play.Services.Room.Peek<LocalServer::ShopLedger>().Orders.back().IsDelivered; });
         // With the line cut, the order is settled on the server alone. Serve lets the server work
         // without a frame of the client, so the receipt is pending there and not here.
         Play.Services.Game.Cut();
         Play.Pass(31s);
         Play.Services.Serve();
         EXPECT_TRUE(waits(ServerUser()));
         EXPECT_FALSE(waits(User()));
       }},
      {"closed between the receipt and the grant", "PayLater",
       [&] {
         until([&] { return !Play.Services.Room.Peek<LocalServer::ShopLedger>().Orders.back().IsDelivered; });
         Play.Pass(31s);
         Play.Services.Serve();
         EXPECT_TRUE(waits(ServerUser()));
         // The receipt exists, but the client hasn't had a frame to act on it. It is closed just
         // then, and the grant is left to the next start.
         EXPECT_EQ(Has("supply"), supply);
         Restart();
       }},
      {"closed before the server has heard of the grant", "Pay",
       [&] {
         until([&] { return Has("supply") > supply; });
         // The client has granted the goods, while the receipt on the server is still open. After
         // the restart, this receipt must not lead to a second grant.
         EXPECT_TRUE(waits(ServerUser()));
         Restart();
       }},
      {"the receipt comes again after the grant", "Pay",
       [&] {
         until([&] { return Has("supply") > supply; });
         Shared::ProductPurchasedEventData again;
         again.ProductId.SetValue("builder_bundle");
         again.Receipt.Set(ServerUser().GetProduct("builder_bundle").Receipt);
         // If the server had already closed the receipt, the copy would no longer be one that
         // could be granted, and the case would prove nothing.
         ASSERT_TRUE(again.Receipt.IsPending());
         Get<Shared::ClientEvents>().ProductPurchased.Handler.Raise(again);
         Play.Services.Game.Cut();
       }},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Name);
    until([&] { return Get<PaymentFacade>().WaitInitialized().IsCompleted(); });
    Forget(Get<PaymentFacade>().Buy(User().Metadata().Offers.Get("builder_bundle")));
    Player.Click(std::string("LocalShopDialog/") + each.Button);
    // A payment that is put off leaves a message to confirm. The suffix makes this a comparison of
    // the texts and not of two pointers.
    if (each.Button == "PayLater"sv) Player.Click("LocalShopDialog/Ok");
    each.Cut();
    supply += 24'000;
    // Waits for at least the expected amount. A double grant therefore ends the wait as well, and
    // is caught by the exact check below.
    until([&] { return Has("supply") >= supply && !waits(ServerUser()); });
    // Whether the reward screen is up depends on where the purchase was interrupted, so it is
    // closed only if it is there.
    if (Get<PaymentFacade>().IsShowingAward()) Collect();
    EXPECT_EQ(Has("supply"), supply);
    ExpectEqualStates();
  }
}

TEST_F(StoreTest, WhatWasPaidComesOnceAfterAKillAtAnyMoment) {
  Start();
  // A signed size, so that it can be compared with paid, which counts the purchases made so far.
  const auto orders = [&] { return std::ssize(Play.Services.Room.Peek<LocalServer::ShopLedger>().Orders); };
  const auto waits = [&] { return ServerUser().GetProduct("builder_bundle").Receipt.IsPending(); };
  std::int64_t supply = 0, paid = 0;
  const struct {
    const char* Name;
    std::function<void()> Pay;
    // Whether the reward screen must come up after the restart. In the last case the goods were
    // granted before the kill, so it isn't required.
    bool IsTold;
  } moments[] = {
      {"the server has not heard of it",
       [&] {
         // The order doesn't reach the ledger, so its size is still the old one. Only what the
         // client has kept for itself can bring the order back after the kill.
         Play.Services.Http.AnswerWith = {503, ""};
         Player.Click("LocalShopDialog/Pay");
         Player.Frames(2);
         EXPECT_EQ(orders(), paid);
       },
       true},
      {"the server has not answered",
       [&] {
         // Both ways to the client are closed: the shop's answer is lost, and the game server's
         // comes an hour late. So the server has the order, but the client has no goods when it is
         // killed.
         Play.Services.Http.AnswersHalf = true;
         Play.Services.Game.AnswerAfter = 1h;
         Player.Click("LocalShopDialog/Pay");
         Player.WaitUntil([&] { return orders() > paid; }, "the order");
         EXPECT_EQ(Has("supply"), supply);
       },
       true},
      {"the collector has heard of the grant, and the server has not",
       [&] {
         // As soon as the purchase is granted, the listener puts in an interceptor that drops the
         // datagrams. The server then doesn't hear of the grant, although the collector does.
         const Framework::Listener granted(Get<PaymentFacade>().ProductPurchased,
                                           [] { Framework::DatagramInterceptor = [](const Framework::Datagram&) {}; });
         Player.Click("LocalShopDialog/Pay");
         Player.WaitUntil([&] { return Reported("payments", "builder_bundle") > paid; }, "the report");
         EXPECT_TRUE(waits());
       },
       false},
  };
  // Nine purchases in a row, three for each moment. The totals go on through all of them, up to 9
  // * 24'000 = 216'000 supplies, so anything left over from one round would show in a later one.
  for (int time = 0; time < 3; ++time) {
    for (const auto& moment : moments) {
      SCOPED_TRACE(moment.Name + std::to_string(time));
      Player.WaitUntil([&] { return Get<PaymentFacade>().WaitInitialized().IsCompleted(); }, "the prices");
      Forget(Get<PaymentFacade>().Buy(User().Metadata().Offers.Get("builder_bundle")));
      Player.Wait("LocalShopDialog/Pay");
      moment.Pay();
      // The kill comes before the services are repaired. In the other order, the client could
      // still hear the answer that it is supposed to miss.
      Kill();
      Play.Services.Http.AnswerWith.reset();
      Play.Services.Http.AnswersHalf = false;
      Play.Services.Game.AnswerAfter = {};
      Start();
      supply += 24'000;
      if (moment.IsTold) Player.Wait("RewardScreen");
      Player.WaitUntil([&] { return Has("supply") >= supply && !waits(); }, "the goods");
      if (Get<PaymentFacade>().IsShowingAward()) Collect();
      Player.Frames(6 * 30);  // the shop has asked again
      EXPECT_EQ(Has("supply"), supply);
      // This also counts the new purchase, and the next line relies on the raised number: one
      // order in the ledger and one report for each payment.
      EXPECT_EQ(orders(), ++paid);
      EXPECT_EQ(Reported("payments", "builder_bundle"), paid);
      ExpectEqualStates();
    }
  }
}

TEST_F(StoreTest, NobodyIsAskedToPayWhileTheSameOrderIsOpen) {
  Start();
  const std::int64_t energy = Has("energy");
  const auto press = [&] {
    Player.WaitUntil([&] { return Get<PaymentFacade>().WaitInitialized().IsCompleted(); }, "the prices");
    Player.Click("energy_pack_1/BuyButton");
  };
  // The dialog comes up, but only to say that the order is on its way. Waiting until it is gone
  // lets the next press open a new one.
  const auto read = [&] {
    Player.Wait("LocalShopDialog/Ok");
    EXPECT_THAT(Player.TextOf("LocalShopDialog/Failure"), testing::HasSubstr("still on its way"));
    EXPECT_FALSE(Player.Shown("LocalShopDialog/Pay"));
    Player.Click("LocalShopDialog/Ok");
    Player.WaitUntilGone("LocalShopDialog");
  };
  const auto pressInVain = [&] {
    for (int again = 0; again < 3; ++again) {
      press();
      read();
    }
  };
  Player.Click("SupplyPill");
  press();
  // This leaves an order in the ledger that is not paid yet. Until it is settled, each further
  // press must end in the message.
  Player.Click("LocalShopDialog/PayLater");
  read();
  pressInVain();
  // The open order has to be known after a restart too, when nothing is left in the client's
  // memory.
  Restart();
  Player.Click("SupplyPill");
  pressInVain();
  // The button was pressed seven times, once for the order and twice three times in vain, and
  // there is still a single order.
  EXPECT_EQ(Play.Services.Room.Peek<LocalServer::ShopLedger>().Orders.size(), 1u);
  EXPECT_EQ(Has("energy"), energy);

  // Now the order is settled and its goods arrive. This frees the button, and the next press makes
  // a second order.
  Play.Pass(31s);
  Collect();
  const std::int64_t once = Has("energy");
  EXPECT_GT(once, energy);
  press();
  Pay();
  EXPECT_GT(Has("energy"), once);
  EXPECT_EQ(Play.Services.Room.Peek<LocalServer::ShopLedger>().Orders.size(), 2u);
  ExpectEqualStates();
}

TEST_F(StoreTest, APurchaseGoesOnThoughTheAnswerToItsAnnouncementIsLost) {
  Start();
  Player.WaitUntil([&] { return Get<PaymentFacade>().WaitInitialized().IsCompleted(); }, "the prices");
  // The server's answer to the start of the purchase gets lost. The dialog must open all the same,
  // and the goods must come after the payment.
  LoseAnswerTo([&] { Forget(Get<PaymentFacade>().Buy(User().Metadata().Offers.Get("builder_bundle"))); });
  Player.Click("LocalShopDialog/Pay");
  Player.WaitUntil([&] { return Has("supply") == 24'000; }, "the goods");
}

TEST_F(StoreTest, WhoDeclinesWithNoEnergyLeftHearsOfFriendsNowAndThen) {
  StartAt = "board+store+friends";
  Start();
  // Rolls with too little energy, closes the offer that comes up, and tells whether the invitation
  // to friends follows. The 20 frames give it the time to appear.
  const auto decline = [&](std::int64_t energy) {
    Set("energy", energy);
    Player.Click("DiceButton");
    Close("SituationalPromotion");
    Player.Frames(20);
    return Player.Shown("ReferralPopup") != nullptr;
  };
  // Shortens the pause between two invitations to six seconds. The test passes it with 6 * 30
  // frames, at 30 frames a second.
  Ref(ViewDescriptionManager::TryGetLoadedViewDescription<SituationalPromotionViewDescription>(
          "energy_promotion_settings"))
      ->ReferalCooldownSec = 6;
  Player.Frames(6 * 30);
  // With a bet of 5, a roll is out of reach at 2 energy as well as at 0. So the first two attempts
  // differ only in whether any energy is left.
  ASSERT_TRUE(User().Metadata().Actions.Get("set_rate_5").Make(User()).IsRight());
  EXPECT_FALSE(decline(2));
  EXPECT_TRUE(decline(0));
  Player.Back();
  Player.WaitUntilGone("ReferralPopup");
  Player.Frames(10);
  // No energy is left, but the last invitation was only a moment ago. After the pause, the same
  // attempt brings it up again.
  EXPECT_FALSE(decline(0));
  Player.Frames(6 * 30);
  EXPECT_TRUE(decline(0));
}

TEST_F(StoreTest, TheBotMeetsAllThatIsSold) {
  Bot bot(*this, {});
  // The events that the store's habits expect and that the bot hasn't met yet.
  const auto missing = [&] {
    std::vector<std::string_view> names;
    for (const HabitKind* kind : HabitKind::All()) {
      if (kind->Feature == "store") names = kind->Expects;
    }
    std::erase_if(names, [&](std::string_view name) { return bot.EventCounts()[name] > 0; });
    return names;
  };
  // The limit of 200 rolls ends the game even if an event can't be reached. The check below then
  // names what is missing.
  bot.PlayUntil([&] { return missing().empty() || bot.EventCounts()["Roll"] >= 200; });
  EXPECT_THAT(missing(), testing::IsEmpty()) << bot.EventCounts().ToString();
}

// The only album has the requirement "false", so the cards in the pack have no place to go. Of the
// four offers, "cards" has nothing else to give, "both" adds energy, "luck" draws its reward at
// random, and "pass" only completes its product. Completing the product doesn't save "cards", but
// "pass", which has no cards, must not be taken for empty.
TEST(OfferGoods, AreNothingWhereNoAlbumIsOpenForTheirCards) {
  Shared::TestPlayer player(R"({
    "counters": {"energy": "default"}, "collection_items": {"rope": {"count_at_basket": 1}},
    "collections": {"camp": {"items": ["rope"]}},
    "collection_albums": {"summer": {"collections": ["camp"], "requirement": "false"}},
    "collection_items_packs": {"pack": {"random_items_count": 1}},
    "products": {"cards": {"apply_action": "cards"}, "both": {"apply_action": "both"}, "luck": {"apply_action": "luck"},
                 "pass": {"apply_action": "pass"}},
    "actions": {
      "cards": {"reward": [{"collection_items_pack": ["pack"]}, {"complete_product_action": {"product": "cards"}}]},
      "both": {"reward": [{"collection_items_pack": ["pack"]}, {"counter": ["energy", 1]}]},
      "luck": {"reward": {"weight": ["dice", [[1, {"counter": ["energy", 1]}]]]}},
      "pass": {"reward": {"complete_product_action": {"product": "pass"}}}
    },
    "offers": {"cards": {"default": {"product": "cards"}}, "both": {"default": {"product": "both"}},
               "luck": {"default": {"product": "luck"}}, "pass": {"default": {"product": "pass"}}}
  })");
  std::string nothing;
  for (const Shared::OfferDescription& offer : player.Configuration.Offers) {
    if (GivesNothing(player.User, offer)) nothing += offer.Id() + ";";
  }
  EXPECT_EQ(nothing, "cards;");
}

TEST_F(StoreTest, EverySpecialOfferBeatsTheShelvesWithTheirFirstPurchases) {
  Start();
  const auto& offers = User().Metadata().Offers;
  const auto cents = [&](const Shared::OfferDescription& offer) {
    return static_cast<double>(User().Metadata().StoreProducts.Get(offer.StoreProduct).ReferencePrice);
  };
  // Adds up how much of one kind of goods a product gives to this player as they are now.
  const auto amount = [&](std::string_view product, std::string_view goods) {
    double sum = 0;
    for (const Shared::CounterValue& counter : Shared::GetCounterInfoFrom(RewardOfProduct(User(), product), User())) {
      if (counter.CounterId == goods) sum += static_cast<double>(counter.Value);
    }
    return sum;
  };
  int compared = 0;
  // Rewards can depend on how far the player has come, so the comparison is made at three stages.
  for (const int bosses : {0, 1, 6}) {
    Set("bosses_defeated", bosses);
    for (const auto& entry : offers) {
      const Shared::OfferDescription& offer = offers.Get(entry.Id());
      if (IsFree(offer)) continue;
      EXPECT_GT(cents(offer), 0) << offer.Id();
      // Offers with a product for the first purchase are the shelves themselves. They set the
      // scale and are not measured against it.
      if (!offer.FirstTimePurchaseProduct.empty()) continue;
      double worth = 0;  // in cents
      for (const std::string goods : {"energy", "supply"}) {
        double perCent = 0;
        for (const char number : "123456"sv) {
          const Shared::OfferDescription& shelf = offers.Get(goods + "_pack_" + number);
          // Only shelves that cost no more than the offer count, because the player could buy
          // these for the same money.
          if (cents(shelf) > cents(offer)) continue;
          perCent = std::max(perCent, amount(shelf.FirstTimePurchaseProduct, goods) / cents(shelf));
        }
        // Turns the goods into the price they would have on the best shelf. If that shelf gave
        // 1000 supplies for 200 cents, it would be 5 for a cent, and an offer with 2500 supplies
        // would be worth 500 cents. Energy and supply are added up, and the sum must exceed the
        // price of the offer.
        if (const double given = amount(offer.Product, goods); given > 0) worth += given / perCent;
      }
      if (worth == 0) continue;  // it sells something else
      EXPECT_GT(worth, cents(offer)) << offer.Id() << " after " << bosses << " bosses";
      ++compared;
    }
  }
  // Guards against a loop that skips everything and so passes without a comparison: on average, at
  // least twelve offers must have been compared at each of the three stages.
  EXPECT_GE(compared, 3 * 12);
}

TEST_F(StoreTest, WhoRunsShortIsOfferedWhatFitsAndCanDecline) {
  Start();
  const PromotionHelper& helper = Get<PromotionHelper>();
  // A lack of 2500 is just covered by the smallest refill. A lack that no refill covers still gets
  // an offer, the third one.
  EXPECT_EQ(helper.GetSupplySituationalPromotionOffer(2500)->Id(), "supply_refill_1");
  EXPECT_EQ(helper.GetSupplySituationalPromotionOffer(1'000'000)->Id(), "supply_refill_3");
  for (const auto& level : Get<RollBetInfoConfigurations>().Levels)
    EXPECT_TRUE(helper.GetEnergySituationalPromotionOffer(level->Value));

  const Shared::IFlag& countersHeld = Get<IUIFeedbackContext>().GlobalCurrencyFlag;
  // Three requests in a row may open only one promotion. So a single Back must leave none on the
  // screen, and the counters are no longer held.
  for (const char* counter : {"mine", "supply", "supply"}) {
    Get<ShowPromotionUtility>().TryShowPromotion(Shared::CounterPrice(counter, 500).Check(User()));
  }
  Player.Wait("SituationalPromotion/RewardAmount=2,500");
  EXPECT_TRUE(countersHeld.Value());
  Player.Back();
  Player.WaitUntilGone("SituationalPromotion");
  Player.Frames(20);
  EXPECT_FALSE(Player.Shown("SituationalPromotion"));
  EXPECT_FALSE(countersHeld.Value());

  // The bet stays until the offer has been declined.
  ASSERT_TRUE(User().Metadata().Actions.Get("set_rate_5").Make(User()).IsRight());
  // The bet of 5 is more than the 3 energy that are left, so the roll brings up the offer. When
  // the player declines, the bet falls to 3, which they can pay.
  Set("energy", 3);
  Player.Click("DiceButton");
  Player.Wait("SituationalPromotion/RewardAmount=320");
  EXPECT_EQ(Has("rate"), 5);
  Close("SituationalPromotion");
  Player.WaitUntil([&] { return Has("rate") == 3; }, "the bet to drop");
}

}  // namespace
}  // namespace Zendrik::Game
