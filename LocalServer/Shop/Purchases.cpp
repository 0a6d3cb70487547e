// Sells things to players. On a phone, the app store takes the money; here the server plays the store, too. The game
// shows offers. Each has a product, which the player gets, and a store product, which stands for the price in the app
// store.
//
//   1. The client tells the game server which offer the player wants to buy (IntentPurchaseRequest). The server notes
//      this as an intent.
//   2. The client orders the product from the store, by the web requests below. No money is taken.
//   3. When the order is paid, the server puts a receipt into the player's state, and tells the client. The client
//      makes the action that gives the player what they have bought.
//
//   POST /shop/products   ["id", ...]                               {"id": {"price": 0.99, "currency": "USD"}, ...}
//   POST /shop/pending    {"product", "payload"}                    {"pending": true or false}
//   POST /shop/orders     {"key", "product", "payload", "later"}    {"state": "paid", "pending" or "refused"}
//
// The payload is the token with which the player has signed in. It shows who orders, and is neither stored nor logged.
//
// An order is pending until the server has written its receipt. Then the receipt is pending until the client has made
// the action that gives the player the product. All this time, the player can't buy the same product again.

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "LocalServer/Feature.h"
#include "LocalServer/Players/Replies.h"
#include "LocalServer/Shop/ShopLedger.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Messages/PurchaseMessages.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Purchases/ProductDescription.h"
#include "Orvane.Local.Shared/Purchases/StoreTransactionsData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

class Purchases final : public Feature {
 public:
  explicit Purchases(UserRoom& room) : Feature(room) {
    OnMessage(&Purchases::GiveFreeOffer);  // the player takes an offer that costs nothing, such as the store's gift
    OnMessage(&Purchases::NoteIntent);     // the player wants to buy an offer for money
    // On a phone, the app store would answer these requests.
    Route("POST /shop/products", &Purchases::NamePrices);
    Route("POST /shop/pending", &Purchases::TellWhetherPending);
    Route("POST /shop/orders", &Purchases::TakeOrder);
  }

  // If a player has chosen to pay later, their order counts as paid after a while.
  void OnStart() override { DeliverPaidOrders(); }
  void OnTick() override { DeliverPaidOrders(); }

  // The client may have missed a receipt while the line was cut. So it gets it again until it has handled it.
  void OnArrive(Player& player) override {
    for (auto&& [description, product] : player.State().Products()) {
      if (product.Receipt.IsPending()) SendReceipt(player, product);
    }
  }

 private:
  using Json = nlohmann::json;
  enum class Price { Free, Money };
  static constexpr const char* Currency = "USD";
  static constexpr std::size_t MaxKeyLength = 64;
  static constexpr int MaxIntents = 64;

  // There is no real store here: the server takes the orders, but no money.
  static const StoreInfo& OurStore() { return StoreInfo::Enum().GooglePlay; }

  // For the first purchase, the player may get another, better product.
  static ProductData& ProductToGive(IUser& user, const OfferDescription& offer) {
    const std::string& first = offer.FirstTimePurchaseProduct;
    const bool isFirstPurchase = !first.empty() && user.GetProduct(first).IsAvailable.Value();
    return user.GetProduct(isFirstPurchase ? first : offer.Product);
  }

  // `price` says whether the player wants the offer for money or for free.
  static bool CanBuy(IUser& user, const OfferDescription* offer, const StoreInfo* appStore, Price price) {
    if (!offer || !appStore) return false;  // the client's message names something that doesn't exist
    const Price realPrice = offer->StoreProduct == "free" ? Price::Free : Price::Money;
    if (realPrice != price) return false;

    const ProductData& product = ProductToGive(user, *offer);
    // A pending receipt means that the player has bought this product, but hasn't got it yet.
    // The game shows the offer while Requirement is met. To buy it, the player has to meet PurchaseRequirement, too.
    return product.IsAvailable.Value() && !product.Receipt.IsPending() && offer->Requirement->IsMet(user) &&
           offer->PurchaseRequirement->IsMet(user);
  }

  // When the client gets the receipt, it makes the action that gives the player the product.
  static void SendReceipt(Player& player, const ProductData& product) {
    ProductPurchasedEventData event;
    event.ProductId.SetValue(product.Description.Id());
    event.Receipt.Set(product.Receipt);
    player.Tell(Events().ProductPurchased, event);
  }

  // Notes in the player's state that they have bought the offer, and tells their client.
  void WriteReceipt(Player& player, const OfferDescription& offer, std::string paymentId, std::int64_t cents) {
    ProductData& product = ProductToGive(player.State(), offer);
    product.Receipt.PaymentId.SetValue(std::move(paymentId));
    product.Receipt.PurchaseTime.SetValue(Room.Now());
    product.Receipt.Price.SetValue(static_cast<double>(cents) / 100);
    product.Receipt.Currency.SetValue(Currency);
    product.Receipt.OfferId.SetValue(offer.Id());
    SendReceipt(player, product);
  }

  // The notes are the offers that the player wants to buy (Intents), and the id of the last order that was delivered.
  static ProductTransactionsData& NotesAbout(Player& player, const StoreProductDescription& storeProduct) {
    return player.State().Transactions()[OurStore()][storeProduct];
  }

  static void RemoveIntents(ProductTransactionsData& notes, const std::string& offer) {
    for (int i = notes.Intents.Count() - 1; i >= 0; --i) {
      if (notes.Intents[i].Offer.Value() == offer) notes.Intents.RemoveAt(i);
    }
  }

  // When the client gets the receipt, it gives the player the product.
  Reply GiveFreeOffer(Player& sender, const IntentFreeProductPurchaseRequest& message) {
    const OfferDescription* const offer = message.Offer.Value();
    if (!CanBuy(sender.State(), offer, message.Store.Value(), Price::Free)) return Replies::Error();

    std::int64_t& lastId = Room.Record<ShopLedger>().LastId;
    ++lastId;
    WriteReceipt(sender, *offer, fmt::format("free-{}", lastId), /*cents=*/0);
    return Replies::Ok();
  }

  // The player wants to buy an offer of the game. Next, the client orders it from the app store, which only knows
  // prices (store products), and not offers. So the server notes here which offer is meant.
  Reply NoteIntent(Player& sender, const IntentPurchaseRequest& message) {
    const OfferDescription* const offer = message.Offer.Value();
    const StoreInfo* const appStore = message.Store.Value();
    const bool canBuy = CanBuy(sender.State(), offer, appStore, Price::Money);
    const bool isOurStore = appStore == &OurStore();  // the server stands in for one of the app stores
    if (!canBuy || !isOurStore) return Replies::Error();

    // Find the offer's price, and check that our app store knows it: storeProduct->StoreProducts has an entry for each
    // app store that does.
    const StoreProductDescription* const storeProduct = Room.Metadata().StoreProducts.TryGet(offer->StoreProduct);
    const bool isSold = storeProduct && storeProduct->StoreProducts.Find(&OurStore());
    if (!isSold) return Replies::Error();
    AddIntent(sender, *offer, *storeProduct);
    return Replies::Ok();
  }

  // An intent is a note that the player wants to buy an offer.
  static void AddIntent(Player& player, const OfferDescription& offer, const StoreProductDescription& storeProduct) {
    // If the player has called off an earlier purchase of this offer, its intent is still there. Replace it.
    ProductTransactionsData& notes = NotesAbout(player, storeProduct);
    RemoveIntents(notes, offer.Id());
    if (notes.Intents.Count() == MaxIntents) notes.Intents.RemoveAt(0);

    IntentData& intent = notes.Intents.Add();
    intent.Id.SetValue(player.NextIndex());  // the number of the player's message, which no other intent has
    intent.StoreProduct.SetValue(storeProduct.Id());
    intent.Product.SetValue(offer.Product);
    intent.Offer.SetValue(offer.Id());
  }

  // `id` is the product's id in the app store, where it can have another one than in the configuration.
  const StoreProductDescription* FindStoreProduct(const Json& id) const {
    const std::string* const text = id.get_ptr<const std::string*>();  // null if the id isn't a text
    if (!text) return nullptr;
    for (const StoreProductDescription& product : Room.Metadata().StoreProducts) {
      // StoreProducts has an entry for each app store that sells the product.
      const StoreProductPointer* const entry = product.StoreProducts.Find(&OurStore());
      if (!entry) continue;
      const std::string& idInStore = (*entry)->IdInStore.empty() ? product.Id() : (*entry)->IdInStore;
      if (*text == idInStore) return &product;
    }
    return nullptr;
  }

  HttpAnswer NamePrices(const HttpRequest& request) {
    const Json ids = Json::parse(request.Body, /*cb=*/nullptr, /*allow_exceptions=*/false);
    if (!ids.is_array()) return {400, ""};

    Json prices = Json::object();
    for (const Json& id : ids) {
      const StoreProductDescription* const storeProduct = FindStoreProduct(id);
      if (!storeProduct) continue;
      const double price = static_cast<double>(storeProduct->ReferencePrice) / 100;  // ReferencePrice is in cents
      prices[id.get<std::string>()] = {{"price", price}, {"currency", Currency}};
    }
    return {200, prices.dump()};
  }

  bool IsPending(const Player& player, const StoreProductDescription& storeProduct) const {
    return std::ranges::any_of(Room.Peek<ShopLedger>().Orders, [&](const ShopOrder& order) {
      return !order.IsDelivered && order.Player == player.PublicId() && order.StoreProduct == storeProduct.Id();
    });
  }

  // Before the client orders a product, it asks whether an earlier order of it still waits to be delivered.
  HttpAnswer TellWhetherPending(const HttpRequest& request) {
    Json body = Json::parse(request.Body, /*cb=*/nullptr, /*allow_exceptions=*/false);
    if (!body.is_object() || !body["payload"].is_string()) return {400, ""};

    const Player* const player = Room.FindByToken(body["payload"]);  // the payload is the player's token
    const StoreProductDescription* const storeProduct = FindStoreProduct(body["product"]);
    const bool isPending = player && storeProduct && IsPending(*player, *storeProduct);
    return {200, Json{{"pending", isPending}}.dump()};
  }

  // The client chooses a new key for each order. If it sends an order twice, the server knows it by the key.
  HttpAnswer TakeOrder(const HttpRequest& request) {
    Json body = Json::parse(request.Body, /*cb=*/nullptr, /*allow_exceptions=*/false);
    if (!body.is_object() || !body["key"].is_string() || !body["payload"].is_string()) return {400, ""};

    // The payload is the player's token, which may be too old. On the status 401, the client keeps the order, and sends
    // it again with the token that it has then.
    Player* const player = Room.FindByToken(body["payload"]);
    if (!player) return {401, Json{{"state", "refused"}}.dump()};

    const bool paysLater = body["later"] == true;  // the player can order now and pay half a minute later
    const char* const state = Order(*player, FindStoreProduct(body["product"]), body["key"], paysLater);
    return {200, Json{{"state", state}}.dump()};
  }

  // Returns the state of the order. The client has chosen the key, to recognise the order.
  const char* Order(Player& player, const StoreProductDescription* storeProduct, const std::string& key,
                    bool paysLater) {
    if (!storeProduct || key.size() > MaxKeyLength) return "refused";

    // If the client hasn't got the answer to its order, it sends the same order again.
    const ShopOrder* const sameOrder = FindOrder(player, *storeProduct, key);
    if (sameOrder) return sameOrder->PaidAt <= Room.Now() ? "paid" : "pending";

    // The player can't order the product again while their last order of it waits to be delivered.
    if (IsPending(player, *storeProduct)) return "pending";

    // Before the order, the client has to tell NoteIntent which offer the player wants to buy.
    const bool isOfferKnown = NotesAbout(player, *storeProduct).Intents.Count() > 0;
    if (!isOfferKnown) return "refused";
    AddOrder(player, *storeProduct, key, paysLater);
    DeliverPaidOrders();
    return paysLater ? "pending" : "paid";
  }

  // An order only names a price (a store product). The player gets the offer for which NoteIntent was called last. The
  // client has chosen `key`, by which the server recognises an order that is sent twice.
  void AddOrder(Player& player, const StoreProductDescription& storeProduct, const std::string& key, bool paysLater) {
    const ProductTransactionsData& notes = NotesAbout(player, storeProduct);
    const IntentData& lastIntent = notes.Intents[notes.Intents.Count() - 1];  // Order has checked that there is one
    const std::int64_t id = NewOrderId(notes);  // higher than that of the player's last order, which is in the notes
    // In the store's dialog, the player can choose to pay later. The order then counts as paid in half a minute.
    const std::int64_t paidAt = Room.Now() + (paysLater ? ShopLedger::PayLaterMs : 0);
    Room.Record<ShopLedger>().Orders.push_back({.Id = id,
                                                .Key = key,
                                                .Player = player.PublicId(),
                                                .StoreProduct = storeProduct.Id(),
                                                .Offer = lastIntent.Offer.Value().value_or(""),
                                                .Cents = storeProduct.ReferencePrice,
                                                .PaidAt = paidAt});
  }

  // The client chooses a key for each order.
  const ShopOrder* FindOrder(const Player& player, const StoreProductDescription& storeProduct,
                             const std::string& key) const {
    for (const ShopOrder& order : Room.Peek<ShopLedger>().Orders) {
      const bool isFound =
          order.Player == player.PublicId() && order.StoreProduct == storeProduct.Id() && order.Key == key;
      if (isFound) return &order;
    }
    return nullptr;
  }

  // If the id weren't higher than that of the player's last order, TryDeliver would believe that it was delivered.
  std::int64_t NewOrderId(const ProductTransactionsData& notes) {
    // If the server's file was lost, LastId has begun again at 0. So also look at the player's own state.
    std::int64_t& lastId = Room.Record<ShopLedger>().LastId;
    lastId = std::max(lastId, notes.LastCompletedTransaction.Value()) + 1;
    return lastId;
  }

  // An order that can't be delivered yet is tried again at the next tick.
  void DeliverPaidOrders() {
    bool hasDelivered = false;
    // Usually nothing is due. So look at the orders with Peek, which is faster than Record.
    for (std::size_t i = 0; i < Room.Peek<ShopLedger>().Orders.size(); ++i) {
      const ShopOrder& order = Room.Peek<ShopLedger>().Orders[i];
      // The store's dialog has a button to pay later. PaidAt is then half a minute after the order.
      const bool isPaid = order.PaidAt <= Room.Now();
      if (order.IsDelivered || !isPaid || !TryDeliver(order)) continue;
      Room.Record<ShopLedger>().Orders[i].IsDelivered = true;
      hasDelivered = true;
    }
    if (hasDelivered) ForgetOldOrders();
  }

  // Removes the oldest delivered orders if there are too many of them.
  void ForgetOldOrders() {
    std::vector<ShopOrder>& orders = Room.Record<ShopLedger>().Orders;
    const std::ptrdiff_t delivered = std::ranges::count(orders, true, &ShopOrder::IsDelivered);
    std::ptrdiff_t leftToRemove = delivered - std::ptrdiff_t{ShopLedger::DeliveredKept};
    std::erase_if(orders, [&](const ShopOrder& order) {  // begins with the oldest
      const bool isRemoved = order.IsDelivered && leftToRemove > 0;
      if (isRemoved) --leftToRemove;
      return isRemoved;
    });
  }

  // The player has paid for this order. Writes a receipt into their state, for which their client gives them what they
  // have bought. Returns false if this has to wait.
  bool TryDeliver(const ShopOrder& order) {
    Player* const player = Room.Find(order.Player);
    // The player has bought an offer. It gives them a product, and its price in the app store is called store product.
    const OfferDescription* const offer = Room.Metadata().Offers.TryGet(order.Offer);
    const StoreProductDescription* const storeProduct = Room.Metadata().StoreProducts.TryGet(order.StoreProduct);
    if (!player || !offer || !storeProduct) return false;  // an update may have removed the offer

    // The player must never get an order twice. So their own state decides, and not the server's list of orders.
    ProductTransactionsData& notes = NotesAbout(*player, *storeProduct);
    // Later orders have higher ids, and a player can't order a product again before they have got the last order.
    const bool wasDelivered = order.Id <= notes.LastCompletedTransaction.Value();
    if (wasDelivered) return true;

    const ProductData& product = ProductToGive(player->State(), *offer);
    // The player may have bought the same product before, and their client hasn't given it to them yet.
    const bool waitsForClient = product.Receipt.IsPending();
    if (waitsForClient) return false;

    WriteReceipt(*player, *offer, fmt::format("order-{}", order.Id), order.Cents);
    NoteDelivery(*player, order, product, notes);
    return true;
  }

  // The notes are in the player's own state, and keep them from getting the same order twice.
  static void NoteDelivery(Player& player, const ShopOrder& order, const ProductData& product,
                           ProductTransactionsData& notes) {
    RemoveIntents(notes, order.Offer);  // the player no longer waits for this offer
    notes.LastCompletedTransaction.SetValue(order.Id);
    notes.LastCompletedProduct.SetValue(product.Description.Id());

    // Note the highest price that the player has ever paid. It is in ReadOnly(), which the server writes.
    auto& maxPayment = player.State().ReadOnly().Statistics[UserStatisticDescription::Enum().MaxPayment];
    maxPayment.SetValue(std::max(maxPayment.Value(), order.Cents));
  }
};

const Joins<Purchases> services;

}  // namespace
}  // namespace LocalServer
