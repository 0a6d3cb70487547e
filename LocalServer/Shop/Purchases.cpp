// Purchases: the intents that players announce, the shop's orders, and the receipts that come of both.
//
//   POST /shop/products   ["id", ...]                               {"id": {"price": 0.99, "currency": "USD"}, ...}
//   POST /shop/pending    {"product", "payload"}                    {"pending": true or false}
//   POST /shop/orders     {"key", "product", "payload", "later"}    {"state": "paid", "pending" or "refused"}
//
// The payload is the token of the player's sign-in. It is looked up, and neither stored nor logged.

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
    Answer(&Purchases::GiveForFree);
    Answer(&Purchases::NoteIntent);
    Route("POST /shop/products", &Purchases::NamePrices);
    Route("POST /shop/pending", &Purchases::TellWhetherPending);
    Route("POST /shop/orders", &Purchases::TakeOrder);
  }

  void OnStart() override { DeliverPaidOrders(); }
  void OnTick() override { DeliverPaidOrders(); }

  // Receipts are not in the image, and one that was sent while the line was cut is lost.
  void OnArrive(Player& player) override {
    for (auto&& [description, product] : player.State().Products()) {
      if (product.Receipt.IsPending()) SendReceipt(player, product);
    }
  }

 private:
  using Json = nlohmann::json;
  static constexpr const char* Currency = "USD";
  static constexpr std::size_t MaxKeyLength = 64;
  static constexpr int MaxIntents = 64;

  static const StoreInfo& Shop() { return StoreInfo::Enum().GooglePlay; }

  static ProductData& ProductToGive(IUser& user, const OfferDescription& offer) {
    const std::string& first = offer.FirstTimePurchaseProduct;
    return user.GetProduct(!first.empty() && user.GetProduct(first).IsAvailable.Value() ? first : offer.Product);
  }

  static bool CanBuy(IUser& user, const OfferDescription* offer, const StoreInfo* store, bool forFree) {
    if (!offer || !store || (offer->StoreProduct == "free") != forFree) return false;
    const ProductData& product = ProductToGive(user, *offer);
    return product.IsAvailable.Value() && !product.Receipt.IsPending() && offer->Requirement->IsMet(user) &&
           offer->PurchaseRequirement->IsMet(user);
  }

  static void SendReceipt(Player& player, const ProductData& product) {
    ProductPurchasedEventData event;
    event.ProductId.SetValue(product.Description.Id());
    event.Receipt.Set(product.Receipt);
    player.Tell(Events().ProductPurchased, event);
  }

  void WriteReceipt(Player& player, const OfferDescription& offer, std::string paymentId, std::int64_t cents) {
    ProductData& product = ProductToGive(player.State(), offer);
    product.Receipt.PaymentId.SetValue(std::move(paymentId));
    product.Receipt.PurchaseTime.SetValue(Room.Now());
    product.Receipt.Price.SetValue(static_cast<double>(cents) / 100);
    product.Receipt.Currency.SetValue(Currency);
    product.Receipt.OfferId.SetValue(offer.Id());
    SendReceipt(player, product);
  }

  static ProductTransactionsData& BooksOf(Player& player, const StoreProductDescription& product) {
    return player.State().Transactions()[Shop()][product];
  }

  static void ForgetIntent(ProductTransactionsData& books, const std::string& offer) {
    for (int i = books.Intents.Count() - 1; i >= 0; --i) {
      if (books.Intents[i].Offer.Value() == offer) books.Intents.RemoveAt(i);
    }
  }

  Reply GiveForFree(Player& sender, const IntentFreeProductPurchaseRequest& message) {
    const OfferDescription* const offer = message.Offer.Value();
    if (!CanBuy(sender.State(), offer, message.Store.Value(), true)) return Replies::Error();
    WriteReceipt(sender, *offer, fmt::format("free-{}", ++Room.Record<ShopLedger>().LastId), 0);
    return Replies::Ok();
  }

  Reply NoteIntent(Player& sender, const IntentPurchaseRequest& message) {
    const OfferDescription* const offer = message.Offer.Value();
    if (!CanBuy(sender.State(), offer, message.Store.Value(), false) || message.Store.Value() != &Shop())
      return Replies::Error();
    const StoreProductDescription* const product = Room.Metadata().StoreProducts.TryGet(offer->StoreProduct);
    if (!product || !product->StoreProducts.Find(&Shop())) return Replies::Error();

    // Nobody tells of a purchase that is called off, so an offer's new intent takes the place of its old one.
    ProductTransactionsData& books = BooksOf(sender, *product);
    ForgetIntent(books, offer->Id());
    if (books.Intents.Count() == MaxIntents) books.Intents.RemoveAt(0);
    IntentData& intent = books.Intents.Add();
    intent.Id.SetValue(sender.NextIndex());
    intent.StoreProduct.SetValue(product->Id());
    intent.Product.SetValue(offer->Product);
    intent.Offer.SetValue(offer->Id());
    return Replies::Ok();
  }

  // By the shop's own id.
  const StoreProductDescription* FindProduct(const Json& id) const {
    for (const StoreProductDescription& product : Room.Metadata().StoreProducts) {
      const StoreProductPointer* const entry = product.StoreProducts.Find(&Shop());
      if (entry && id == ((*entry)->IdInStore.empty() ? product.Id() : (*entry)->IdInStore)) return &product;
    }
    return nullptr;
  }

  HttpAnswer NamePrices(const HttpRequest& request) {
    const Json ids = Json::parse(request.Body, nullptr, false);
    if (!ids.is_array()) return {400, ""};
    Json prices = Json::object();
    for (const Json& id : ids) {
      if (const StoreProductDescription* const product = FindProduct(id)) {
        prices[id.get<std::string>()] = {{"price", static_cast<double>(product->ReferencePrice) / 100},
                                         {"currency", Currency}};
      }
    }
    return {200, prices.dump()};
  }

  // Until an order is delivered, its player can't order the product again.
  bool IsPending(const Player& player, const StoreProductDescription& product) const {
    return std::ranges::any_of(Room.Peek<ShopLedger>().Orders, [&](const ShopOrder& order) {
      return !order.IsDelivered && order.Player == player.PublicId() && order.StoreProduct == product.Id();
    });
  }

  HttpAnswer TellWhetherPending(const HttpRequest& request) {
    Json body = Json::parse(request.Body, nullptr, false);
    if (!body.is_object() || !body["payload"].is_string()) return {400, ""};
    const Player* const player = Room.FindByToken(body["payload"]);
    const StoreProductDescription* const product = FindProduct(body["product"]);
    return {200, Json{{"pending", player && product && IsPending(*player, *product)}}.dump()};
  }

  HttpAnswer TakeOrder(const HttpRequest& request) {
    Json body = Json::parse(request.Body, nullptr, false);
    if (!body.is_object() || !body["key"].is_string() || !body["payload"].is_string()) return {400, ""};
    const auto answer = [](const char* state) { return HttpAnswer{200, Json{{"state", state}}.dump()}; };
    const std::string key = body["key"];
    Player* const player = Room.FindByToken(body["payload"]);
    const StoreProductDescription* const product = FindProduct(body["product"]);
    // Whoever has signed in anew asks again by the new token.
    if (!player) return {401, Json{{"state", "refused"}}.dump()};
    if (!product || key.size() > MaxKeyLength) return answer("refused");

    // One that is sent again.
    for (const ShopOrder& known : Room.Peek<ShopLedger>().Orders) {
      if (known.Player != player->PublicId() || known.StoreProduct != product->Id()) continue;
      if (known.Key == key) return answer(known.PaidAt <= Room.Now() ? "paid" : "pending");
    }
    if (IsPending(*player, *product)) return answer("pending");
    ProductTransactionsData& books = BooksOf(*player, *product);
    if (books.Intents.Count() == 0) return answer("refused");

    const bool isLater = body["later"] == true;
    ShopLedger& ledger = Room.Record<ShopLedger>();
    ledger.LastId = std::max(ledger.LastId, books.LastCompletedTransaction.Value()) + 1;
    ledger.Orders.push_back({ledger.LastId, key, player->PublicId(), product->Id(),
                             books.Intents[books.Intents.Count() - 1].Offer.Value().value_or(""),
                             product->ReferencePrice, Room.Now() + (isLater ? ShopLedger::PayLaterMs : 0)});
    DeliverPaidOrders();
    return answer(isLater ? "pending" : "paid");
  }

  void DeliverPaidOrders() {
    bool hasDelivered = false;
    for (std::size_t i = 0; i < Room.Peek<ShopLedger>().Orders.size(); ++i) {
      const ShopOrder& order = Room.Peek<ShopLedger>().Orders[i];
      if (order.IsDelivered || order.PaidAt > Room.Now() || !TryDeliver(order)) continue;
      Room.Record<ShopLedger>().Orders[i].IsDelivered = hasDelivered = true;
    }
    if (!hasDelivered) return;
    std::vector<ShopOrder>& orders = Room.Record<ShopLedger>().Orders;
    auto surplus =
        std::ranges::count(orders, true, &ShopOrder::IsDelivered) - std::ptrdiff_t{ShopLedger::DeliveredKept};
    std::erase_if(orders, [&](const ShopOrder& order) { return order.IsDelivered && surplus-- > 0; });
  }

  // What is paid is owed, whatever the offer requires by now. It is held while an earlier receipt waits, and while the
  // configuration lacks it.
  bool TryDeliver(const ShopOrder& order) {
    Player* const player = Room.Find(order.Player);
    const OfferDescription* const offer = Room.Metadata().Offers.TryGet(order.Offer);
    const StoreProductDescription* const storeProduct = Room.Metadata().StoreProducts.TryGet(order.StoreProduct);
    if (!player || !offer || !storeProduct) return false;
    ProductTransactionsData& books = BooksOf(*player, *storeProduct);
    if (order.Id <= books.LastCompletedTransaction.Value()) return true;
    const ProductData& product = ProductToGive(player->State(), *offer);
    if (product.Receipt.IsPending()) return false;

    WriteReceipt(*player, *offer, fmt::format("order-{}", order.Id), order.Cents);
    ForgetIntent(books, order.Offer);
    books.LastCompletedTransaction.SetValue(order.Id);
    books.LastCompletedProduct.SetValue(product.Description.Id());
    auto& maxPayment = player->State().ReadOnly().Statistics[UserStatisticDescription::Enum().MaxPayment];
    maxPayment.SetValue(std::max(maxPayment.Value(), order.Cents));
    return true;
  }
};

const Joins<Purchases> services;

}  // namespace
}  // namespace LocalServer
