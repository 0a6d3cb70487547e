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
#include "Zendrik.Scripts/Session/Sdks/ShopSdk.h"

namespace Zendrik::Game {
namespace {

using Engine::Logger;
using Framework::Left;
using PaymentsStatus = PaymentsManagerInitializationStatus;

constexpr double DeliveryPauseSeconds = 5;

const Services<PaymentsManager> services;

bool HasPrice(const Shared::InternalProductMetadata* product) {
  const auto isBlank = [](const std::string& text) { return text.find_first_not_of(" \t\r\n") == text.npos; };
  return product && !isBlank(product->LocalizedPriceString) && !isBlank(product->IsoCurrencyCode);
}

}  // namespace

std::string PaymentsManager::IdInStore(const Shared::StoreProductDescription& product) const {
  const Shared::StoreProductPointer* const entry = product.StoreProducts.Find(&Store);
  if (!entry) return {};
  return (*entry)->IdInStore.empty() ? product.Id() : (*entry)->IdInStore;
}

Awaiter<> PaymentsManager::Init() {
  _status = PaymentsStatus::InProcess;
  bool hasPrices = false;
  try {
    hasPrices = co_await GrabPricesAsync();
  } catch (const std::exception& error) {
    Logger::LogError(fmt::format("OnInitializeFailed: error: {}", error.what()));
  }
  if (_status == PaymentsStatus::InProcess) _status = hasPrices ? PaymentsStatus::Success : PaymentsStatus::Fail;
}

Awaiter<bool> PaymentsManager::GrabPricesAsync() {
  std::vector<const Shared::StoreProductDescription*> enabled;
  for (const Shared::StoreProductDescription& product : _user.Metadata().StoreProducts) {
    if (!IdInStore(product).empty()) enabled.push_back(&product);
  }

  std::vector<Shared::InternalProductMetadata> prices;
  while (prices.size() < enabled.size()) {
    std::vector<std::string> batch;
    std::string lines;
    const std::size_t end = std::min(enabled.size(), prices.empty() ? 1 : prices.size() + BatchLimit);
    for (std::size_t i = prices.size(); i < end; ++i) {
      lines += fmt::format("\n[{}, inapp]", batch.emplace_back(IdInStore(*enabled[i])));
    }
    Logger::Log(fmt::format("grab products for {}:{}", Store.Name, lines));
    const IShopSdk::Products answer = co_await _shop.FetchProducts(batch);
    if (_status != PaymentsStatus::InProcess) co_return false;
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
    const Shared::InternalProductMetadata& product = enabled[i]->ProductMetadata = std::move(prices[i]);
    Logger::LogDebug(
        fmt::format("ProductMetadata for {}[{}]:\nlocalizedTitle: {}\nlocalizedDescription: {}\nlocalizedPrice: {}\n"
                    "isoCurrencyCode: {}\nlocalizedPriceString: {}",
                    enabled[i]->Id(), Store.Id(), product.LocalizedTitle, product.LocalizedDescription,
                    product.LocalizedPrice, product.IsoCurrencyCode, product.LocalizedPriceString));
  }
  co_return !enabled.empty();
}

template <class TRequest>
Awaiter<PurchaseResult> PaymentsManager::Announce(const Shared::OfferDescription& offer) {
  const Framework::Reply reply = co_await _commands.Send<TRequest>(_user.Metadata(), offer, Store, _user.Time().Now());
  if (!Replies::HasRun(reply)) co_return Left(reply.AsLeft().AsString());
  co_return Framework::Right(Framework::Unit());
}

Awaiter<PurchaseResult> PaymentsManager::Buy(const Shared::OfferDescription& offer) {
  if (_status != PaymentsStatus::Success) co_return Left("not_initialized");
  if (_isPaying) co_return Left("error_already_paying");
  if (IsFree(offer)) co_return co_await Announce<Shared::IntentFreeProductPurchaseRequest>(offer);
  const Shared::StoreProductDescription* const product = _user.Metadata().StoreProducts.TryGet(offer.StoreProduct);
  if (!product || IdInStore(*product).empty()) co_return Left("not_found_product");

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

IShopSdk::Customer PaymentsManager::Customer() const {
  const Network::Token& token = _network.AuthModel.Token().Value();
  return {_user.PublicId().Value(), token ? token->Key : ""};
}

Awaiter<> PaymentsManager::DeliverPaid() {
  for (; _status != PaymentsStatus::Disposed; co_await Engine::UnscaledSeconds(DeliveryPauseSeconds)) {
    try {
      co_await _shop.DeliverPaid(Customer());
    } catch (const std::exception& error) {
      Logger::LogWarning(fmt::format("What was paid can't be delivered yet: {}", error.what()));
    }
  }
}

Awaiter<PurchaseResult> PaymentsManager::Pay(const Shared::OfferDescription& offer, std::string idInStore) {
  const PurchaseResult announced = co_await Announce<Shared::IntentPurchaseRequest>(offer);
  if (announced.IsLeft()) co_return announced;

  using enum IShopSdk::Outcome;
  const IShopSdk::Outcome outcome = co_await _shop.Purchase(idInStore, Customer());
  if (outcome == Paid) co_return announced;
  Logger::LogWarning(fmt::format("OnPurchaseFailed: FAIL. Product: '{0}', PurchaseFailureReason: {1}", idInStore,
                                 Framework::EnumName(outcome)));
  co_return Left(outcome == Cancelled ? "error_cancel_purchase"
                 : outcome == Pending ? "error_pending_order"
                                      : "error_unknown");
}

}  // namespace Zendrik::Game
