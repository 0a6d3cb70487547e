/*
 * Tests buying from both ends: the client announces an intent, an order is posted to the server's
 * store, a receipt comes back as an event, and a grant action turns it into the reward. The
 * fixture runs server and client in one process on a clock set by hand, and can restart both over
 * the same folder. The tests leave out, repeat or delay single steps and then compare the answers,
 * the receipts heard and the server's state.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "Engine/Storage/Files.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "LocalServer/Companion.h"
#include "LocalServer/Shop/ShopLedger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Messages/PurchaseMessages.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductRequirements.h"
#include "Orvane.Local.Shared/Purchases/ProductRewards.h"
#include "Orvane.Local.Shared/Purchases/StoreTransactionsData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;
using namespace std::chrono_literals;

class Shop : public testing::Test {
 protected:
  Shop() {
    _now.Set(1'800'000'000'000);
    StartServer();
    _ann->AtServer().State().GetCounter("rolls_made").SetAmount(48);
    _services->Serve();
    _ann->SignIn();
  }

  // Lets go of the subscription first, then the client, then the services it was built on.
  // StartServer needs this too, as emplacing new services would destroy the old ones under a
  // living client.
  void StopServer() {
    _receipts = {};
    _ann.reset();
    _services.reset();
  }
  // The folder, the clock, _heard and _keys outlast a restart, so receipts from before and after
  // it are counted together.
  void StartServer() {
    StopServer();
    _services.emplace(_folder, ServicesOptions{.Seed = 5, .Now = &_now, .StartAt = "board+store"});
    _ann.emplace(*_services, "ann");
    _receipts = _ann->Events.ProductPurchased.Handler.Listen(Framework::On<&Shop::OnReceipt>(this));
  }
  void OnReceipt(const ProductPurchasedEventData& event) {
    _heard.push_back(*event.ProductId.Value() + " of " + *event.Receipt.OfferId.Value());
    _ann->User().GetProduct(*event.ProductId.Value()).SetReceipt(event.Receipt);
  }
  // While the server is stopped, just the clock moves; what falls due meanwhile is left to the
  // next start.
  void Pass(std::chrono::milliseconds time) {
    _now.Set(static_cast<std::int64_t>(_now.Get()) + time.count());
    if (_services) _services->Serve();
  }

  // True means that the server has accepted the intent, not that the reward is granted.
  template <class TRequest = IntentPurchaseRequest>
  bool Announce(std::string_view offer, const StoreInfo& store = StoreInfo::Enum().GooglePlay) {
    return _ann->Send(TRequest(_ann->Metadata(), _ann->Metadata().Offers.Get(offer), store, _services->Room.Now()))
        .IsRight();
  }
  bool AskForFree(std::string_view offer) { return Announce<IntentFreeProductPurchaseRequest>(offer); }
  // Posts straight to the store, with the token as the payload that tells whose order it is. An
  // empty token stands for ann's own.
  std::string Order(const std::string& product, const std::string& key, bool later = false, std::string token = {}) {
    const nlohmann::json order = {
        {"key", key}, {"product", product}, {"later", later}, {"payload", token.empty() ? _ann->Token : token}};
    const HttpAnswer answer = *_services->Room.Handle(HttpRequest{"POST", "/shop/orders", {}, order.dump()});
    return nlohmann::json::parse(answer.Body)["state"];
  }
  // Fits offers whose id also names their store product and their grant action. The first
  // energy_pack_2 is bought step by step instead, because its grant is called
  // grant_energy_pack_2_first. Each paid purchase takes a new key, since a repeated one counts as
  // the same order.
  bool Buy(const std::string& offer) {
    if (_ann->Metadata().Offers.Get(offer).StoreProduct == "free")
      return AskForFree(offer) && _ann->Make("grant_" + offer);
    return Announce(offer) && Order(offer, std::to_string(++_keys)) == "paid" && _ann->Make("grant_" + offer);
  }
  UserClientData& AtServer() { return _ann->AtServer().State(); }

  Engine::TemporaryFolder _folder;
  Framework::SetNow _now;
  std::optional<LocalServices> _services;
  std::optional<Companion> _ann;
  Framework::Subscription _receipts;
  std::vector<std::string> _heard;
  int _keys = 0;
};

TEST_F(Shop, NothingInTheConfigurationIsGrantedWithoutAReceiptOrTwiceForOne) {
  const Metadata& metadata = _ann->Metadata();
  for (const ProductDescription& product : metadata.Products) {
    SCOPED_TRACE(product.Id());
    const ActionDescription& grant = metadata.Actions.Get(product.ApplyAction);
    const auto* const waits = dynamic_cast<const ProductWaitingActionRequirement*>(grant.Requirement.get());
    const auto* const completes = TryGet<CompleteProductActionReward>(*grant.Reward);
    // Both are null if the action lacks that part, so the test must stop here before they are
    // read.
    ASSERT_TRUE(waits && completes);
    EXPECT_EQ(waits->Product, product.Id());
    EXPECT_EQ(completes->Product, product.Id());
  }
  std::set<std::string> sold;
  for (const OfferDescription& offer : metadata.Offers) EXPECT_TRUE(sold.insert(offer.Product).second) << offer.Id();

  const ActionDescription& grant = metadata.Actions.Get("grant_builder_bundle");
  EXPECT_TRUE(_ann->Send(ActionMakeRequest(metadata.Actions.Enum(), grant, _services->Room.Now())).IsLeft());
}

TEST_F(Shop, IntentsAreRefusedForWhatCanNotBeHad) {
  EXPECT_FALSE(AskForFree("builder_bundle"));
  EXPECT_FALSE(Announce("store_gift"));
  EXPECT_FALSE(Announce("builder_bundle", StoreInfo::Enum().Test));
  EXPECT_FALSE(AskForFree("treasure_trail_1")) << "it is not its turn";
  EXPECT_THAT(_heard, testing::IsEmpty());

  ASSERT_TRUE(AskForFree("store_gift"));
  EXPECT_FALSE(AskForFree("store_gift")) << "its receipt waits";
  ASSERT_TRUE(_ann->Make("grant_store_gift"));
  EXPECT_FALSE(AskForFree("store_gift")) << "it cools down";
  EXPECT_THAT(_heard, testing::ElementsAre("store_gift of store_gift"));

  for (int bought = 0; bought < 3; ++bought) ASSERT_TRUE(Buy("flash_pack"));
  EXPECT_FALSE(Announce("flash_pack"));
  EXPECT_EQ(Order("flash_pack", "one too many"), "refused");
  Pass(8h);
  EXPECT_TRUE(Buy("flash_pack"));
}

TEST_F(Shop, AnOrderIsDeliveredOnceAndOnlyToWhoHasAnnouncedIt) {
  const Companion bob(*_services, "bob");
  EXPECT_EQ(Order("energy_pack_2", "unannounced"), "refused");
  // These are 71 intents without an order, as from a player who keeps cancelling; each must be
  // accepted, and an order must still go through afterwards.
  for (int cancels = 0; cancels <= 70; ++cancels) ASSERT_TRUE(Announce("energy_pack_2"));
  EXPECT_EQ(Order("energy_pack_2", "a", false, bob.Token), "refused");
  EXPECT_EQ(Order("energy_pack_2", "a", false, "nobody's"), "refused");
  EXPECT_EQ(Order("no_such_product", "a"), "refused");
  EXPECT_THAT(_heard, testing::IsEmpty());

  const std::int64_t energy = AtServer().GetCounter("energy").Amount();
  // This key was refused three times above, and a refusal does not use it up.
  EXPECT_EQ(Order("energy_pack_2", "a"), "paid");
  ASSERT_TRUE(_ann->Make("grant_energy_pack_2_first"));
  ASSERT_TRUE(Announce("energy_pack_2"));
  // With the same key the store repeats its answer, but no second receipt is heard, although a new
  // intent was announced.
  EXPECT_EQ(Order("energy_pack_2", "a"), "paid");
  EXPECT_THAT(_heard, testing::ElementsAre("energy_pack_2_first of energy_pack_2"));
  EXPECT_TRUE(Buy("energy_pack_2"));
  // The first grant gives 260 and the second 130; the repeated order adds nothing.
  EXPECT_EQ(AtServer().GetCounter("energy").Amount(), energy + 260 + 130);
  EXPECT_EQ(AtServer().ReadOnly().Statistics[UserStatisticDescription::Enum().MaxPayment].Value(), 199);

  // Books that have come back from an older copy.
  _services->Room.ChangeAndStore([&] {
    // The player's state still knows both purchases, so the server must mark the orders as
    // delivered again without sending a third receipt.
    for (ShopOrder& order : _services->Room.Record<ShopLedger>().Orders) order.IsDelivered = false;
  });
  Pass(1s);
  EXPECT_TRUE(_services->Room.Peek<ShopLedger>().Orders.at(1).IsDelivered);
  EXPECT_EQ(_heard.size(), 2u);

  for (const auto& file :
       std::filesystem::recursive_directory_iterator(static_cast<const std::filesystem::path&>(_folder))) {
    if (file.is_regular_file()) {
      EXPECT_THAT(Engine::ReadWholeFile(file), testing::Not(testing::HasSubstr(_ann->Token))) << file;
    }
  }
}

TEST_F(Shop, APaymentComesThroughWhileNobodyIsThereAndWhateverTheOfferRequiresByThen) {
  // The order is placed 10 s before the sixth hour and paid 30 s later, so 20 s after it. The
  // server comes back at 50 s after it, when new intents are refused but this payment must still
  // count.
  Pass(6h - 10s);
  ASSERT_TRUE(Announce("flash_pack"));
  EXPECT_EQ(Order("flash_pack", "a", true), "pending");
  ASSERT_TRUE(Announce("flash_pack"));
  // This one does not ask to pay later and is pending all the same, because the first order is
  // open. The count at the end shows that it was not recorded as a second order.
  EXPECT_EQ(Order("flash_pack", "b"), "pending");
  StartServer();
  EXPECT_FALSE(AtServer().GetProduct("flash_pack").Receipt.IsPending());

  StopServer();
  Pass(1min);
  StartServer();
  EXPECT_FALSE(Announce("flash_pack")) << "the sale is over";
  StartServer();
  EXPECT_TRUE(_ann->Make("grant_flash_pack"));
  StartServer();
  Pass(1min);
  EXPECT_FALSE(AtServer().GetProduct("flash_pack").Receipt.IsPending());
  EXPECT_EQ(_services->Room.Peek<ShopLedger>().Orders.size(), 1u);
}

TEST_F(Shop, AnOrderIsHeldWhileAReceiptWaitsAndAReceiptIsSentAgainAfterACutLine) {
  ASSERT_TRUE(Announce("builder_bundle"));
  ASSERT_EQ(Order("builder_bundle", "a", true), "pending");
  _ann->Leave();
  // Puts a receipt for another offer in the product's place, so the order that is paid within the
  // next minute has to wait. The client is away and must get this receipt on reconnecting.
  AtServer().GetProduct("builder_bundle").Receipt.OfferId.SetValue("card_bundle");
  Pass(1min);
  _ann->Reconnect();
  _services->Serve();
  EXPECT_THAT(_heard, testing::ElementsAre("builder_bundle of card_bundle"));

  ASSERT_TRUE(_ann->Make("grant_builder_bundle"));
  // The grant has freed the place, so the held order is now delivered.
  Pass(1s);
  EXPECT_THAT(_heard, testing::ElementsAre("builder_bundle of card_bundle", "builder_bundle of builder_bundle"));
}

TEST_F(Shop, TheGiftAndTheChainsGoByTheClockAcrossRestarts) {
  ASSERT_TRUE(Buy("store_gift"));
  for (const char* chain : {"treasure_trail", "supply_tower"}) {
    const std::vector<std::string> offers = _ann->Metadata().OfferCollections.Get(chain).OfferIds;
    for (const std::string& offer : offers) {
      ASSERT_TRUE(Buy(offer)) << offer;
      if (offer.ends_with("_2")) StartServer();
    }
    EXPECT_FALSE(AskForFree(offers.front()));
    EXPECT_FALSE(AskForFree(offers.back()));
  }
  // The gift is refused one second before four hours have passed and can be had at exactly four.
  Pass(4h - 1s);
  StartServer();
  EXPECT_FALSE(AskForFree("store_gift"));
  Pass(1s);
  EXPECT_TRUE(Buy("store_gift"));

  // With the 4 h above this makes 72 h since the chains were finished, and both begin again at
  // their first offer.
  Pass(68h);
  StartServer();
  EXPECT_TRUE(Buy("treasure_trail_0"));
  EXPECT_TRUE(Buy("supply_tower_0"));
}

}  // namespace
}  // namespace LocalServer
