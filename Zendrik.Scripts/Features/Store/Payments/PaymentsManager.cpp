#include "Zendrik.Scripts/Features/Store/Payments/PaymentsManager.h"

#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/PurchaseMessages.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Store/Payments/OfferGoods.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Sdks/AnswerOf.h"
#include "Zendrik.Scripts/Session/Sdks/ShopSdk.h"

namespace Zendrik::Game {
namespace {

using Engine::Logger;
using Framework::Left;
using PaymentsStatus = PaymentsManagerInitializationStatus;

const Services<PaymentsManager> services;

// `product` is null if the shop doesn't know it.
bool HasPrice(const Shared::InternalProductMetadata* product) {
  const auto isBlank = [](const std::string& text) { return text.find_first_not_of(" \t\r\n") == text.npos; };
  return product && !isBlank(product->LocalizedPriceString) && !isBlank(product->IsoCurrencyCode);
}

void LogPrice(const Shared::StoreProductDescription& product, const Shared::StoreInfo& store) {
  const Shared::InternalProductMetadata& price = product.ProductMetadata;
  Logger::LogDebug(
      fmt::format("ProductMetadata for {}[{}]:\nlocalizedTitle: {}\nlocalizedDescription: {}\nlocalizedPrice: {}\n"
                  "isoCurrencyCode: {}\nlocalizedPriceString: {}",
                  product.Id(), store.Id(), price.LocalizedTitle, price.LocalizedDescription, price.LocalizedPrice,
                  price.IsoCurrencyCode, price.LocalizedPriceString));
}

const char* FailureOf(IShopSdk::Outcome outcome) {
  switch (outcome) {
    case IShopSdk::Outcome::Cancelled:
      return "error_cancel_purchase";
    case IShopSdk::Outcome::Pending:
      return "error_pending_order";
    default:
      return "error_unknown";
  }
}

// AnswerOf only takes operations that have a result.
Awaiter<bool> WithSomeResult(Awaiter<> operation) {
  co_await std::move(operation);
  co_return true;
}

}  // namespace

std::string PaymentsManager::IdInStore(const Shared::StoreProductDescription& product) const {
  const Shared::StoreProductPointer* const entry = product.StoreProducts.Find(&Store);
  if (!entry) return {};  // this shop doesn't sell the product
  const std::string& idInStore = (*entry)->IdInStore;
  return idInStore.empty() ? product.Id() : idInStore;  // usually, both ids are the same
}

Awaiter<> PaymentsManager::Init() {
  _status = PaymentsStatus::InProcess;
  bool hasPrices = false;
  try {
    hasPrices = co_await GrabPricesAsync();
  } catch (const std::exception& error) {
    Logger::LogError(fmt::format("OnInitializeFailed: error: {}", error.what()));
  }

  // If the session has ended while the shop was answering, Dispose has changed _status. Then leave it as it is.
  const bool isDisposed = _status != PaymentsStatus::InProcess;
  if (!isDisposed) _status = hasPrices ? PaymentsStatus::Success : PaymentsStatus::Fail;
}

// Asks the shop for the prices of all products that it sells. When it has named them all, writes them into the
// configuration and returns true. If anything goes wrong, returns false and leaves the configuration as it was.
Awaiter<bool> PaymentsManager::GrabPricesAsync() {
  std::vector<const Shared::StoreProductDescription*> enabled;
  for (const Shared::StoreProductDescription& product : _user.Metadata().StoreProducts) {
    if (!IdInStore(product).empty()) enabled.push_back(&product);
  }

  std::vector<Shared::InternalProductMetadata> prices;  // in the order of `enabled`
  while (prices.size() < enabled.size()) {
    const std::size_t begin = prices.size();
    const std::size_t maxCount = begin == 0 ? 1 : BatchLimit;
    const std::size_t end = std::min(enabled.size(), begin + maxCount);
    std::vector<std::string> batch;
    std::string lines;
    for (std::size_t i = begin; i < end; ++i) {
      batch.push_back(IdInStore(*enabled[i]));
      lines += fmt::format("\n[{}, inapp]", batch.back());
    }
    Logger::Log(fmt::format("grab products for {}:{}", Store.Name, lines));
    const IShopSdk::Products answer = co_await AnswerOf(_shop.FetchProducts(batch), Left("no answer"), /*seconds=*/45);
    const bool isDisposed = _status != PaymentsStatus::InProcess;
    if (isDisposed) co_return false;
    if (answer.IsLeft()) {
      Logger::LogError("OnInitializeFailed: error: " + answer.AsLeft());
      co_return false;
    }

    for (const std::string& id : batch) {
      const Shared::InternalProductMetadata* const product = answer.AsRight().Find(id);
      if (!HasPrice(product)) {
        Logger::LogError(fmt::format("Not found product in store: {}[{}]", enabled[prices.size()]->Id(), id));
        co_return false;
      }
      prices.push_back(*product);
    }
  }

  for (std::size_t i = 0; i < prices.size(); ++i) {
    enabled[i]->ProductMetadata = std::move(prices[i]);
    LogPrice(*enabled[i], Store);
  }
  co_return !enabled.empty();
}

// Tells the game server that the player is going to buy the offer.
template <class TRequest>
Awaiter<PurchaseResult> PaymentsManager::Announce(const Shared::OfferDescription& offer) {
  const Framework::Reply reply = co_await _commands.Send<TRequest>(_user.Metadata(), offer, Store, _user.Time().Now());
  if (!Replies::HasRun(reply)) co_return Left(reply.AsLeft().AsString());
  co_return Framework::Right(Framework::Unit());
}

Awaiter<PurchaseResult> PaymentsManager::Buy(const Shared::OfferDescription& offer) {
  if (_status != PaymentsStatus::Success) co_return Left("not_initialized");
  if (_isPaying) co_return Left("error_already_paying");

  // For a free offer, it is enough to tell the game server.
  if (IsFree(offer)) co_return co_await Announce<Shared::IntentFreeProductPurchaseRequest>(offer);

  const Shared::StoreProductDescription* const product = _user.Metadata().StoreProducts.TryGet(offer.StoreProduct);
  const bool isSold = product && !IdInStore(*product).empty();
  if (!isSold || GivesNothing(_user, offer)) co_return Left("not_found_product");

  _isPaying = true;
  PurchaseResult result = Left("error_unknown");
  try {
    result = co_await Pay(offer, IdInStore(*product));
  } catch (...) {
    Engine::Log::Exception(std::current_exception());
  }
  _isPaying = false;
  Logger::Log(fmt::format("Complete id:'{}', result:'{}'", product->Id(), result.IsRight() ? "ok" : result.AsLeft()));
  co_return result;
}

// The shop knows by this who is paying.
IShopSdk::Customer PaymentsManager::Customer() const {
  const Network::Token& token = _network.AuthModel.Token().Value();
  return {_user.PublicId().Value(), token ? token->Key : ""};
}

// Lets the shop tell the game server of payments that the server hasn't heard of yet.
Awaiter<> PaymentsManager::DeliverPaid() {
  constexpr double pauseSeconds = 5;
  while (_status != PaymentsStatus::Disposed) {
    try {
      // Nobody needs the result.
      co_await AnswerOf(WithSomeResult(_shop.DeliverPaid(Customer())), /*otherwise=*/false, /*seconds=*/60);
    } catch (const std::exception& error) {
      Logger::LogWarning(fmt::format("What was paid can't be delivered yet: {}", error.what()));
    }
    co_await Engine::UnscaledSeconds(pauseSeconds);
  }
}

Awaiter<PurchaseResult> PaymentsManager::Pay(const Shared::OfferDescription& offer, std::string idInStore) {
  const PurchaseResult announced = co_await Announce<Shared::IntentPurchaseRequest>(offer);
  if (announced.IsLeft()) co_return announced;

  // If the shop doesn't answer, the player can try again. Should they have paid after all, the goods come all the same,
  // because the shop tells the game server.
  const IShopSdk::Outcome outcome =
      co_await AnswerOf(_shop.Purchase(idInStore, Customer()), IShopSdk::Outcome::Unreachable, /*seconds=*/120);
  if (outcome == IShopSdk::Outcome::Paid) co_return Framework::Right(Framework::Unit());
  Logger::LogWarning(fmt::format("OnPurchaseFailed: FAIL. Product: '{0}', PurchaseFailureReason: {1}", idInStore,
                                 Framework::EnumName(outcome)));
  co_return Left(FailureOf(outcome));
}

}  // namespace Zendrik::Game
