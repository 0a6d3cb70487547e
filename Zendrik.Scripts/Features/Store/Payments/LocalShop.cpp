#include "Zendrik.Scripts/Features/Store/Payments/LocalShop.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <random>

#include "Engine/Frames/Waits.h"
#include "Engine/Text/Localization.h"
#include "Engine/Web/WebRequests.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"
#include "Zendrik.Scripts/Session/Application/BuildSettings.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"
#include "Zendrik.Scripts/Session/Sdks/ShopSdk.h"

namespace Zendrik::Game {
namespace {

// What was ordered on this device, until the shop's books have it.
struct DeviceOrder {
  std::string Key;  // an order that is sent again is the same order
  std::int64_t Customer = 0;
  std::string Product;
  bool IsLater = false;

  static constexpr Framework::Members<&DeviceOrder::Key, &DeviceOrder::Customer, &DeviceOrder::Product,
                                      &DeviceOrder::IsLater>
      DeclareFields{};
};

// Stands in for the device's shop. Its prices and its books are kept by the local services.
class LocalShopSdk final : public IShopSdk, public Service {
 public:
  LocalShopSdk(const BuildSettings& settings, Engine::WebRequests& web, SdkJournal& journal,
               LocalShopDialogViewModel& dialog)
      : _url(settings.ShopUrl), _web(web), _journal(journal), _dialog(dialog) {}

  Awaiter<Products> FetchProducts(std::vector<std::string> ids) override {
    const Json answer = co_await Post("/products", ids);
    if (!answer.is_object()) co_return Framework::Left("the shop does not answer");
    Framework::OrderedMap<std::string, Shared::InternalProductMetadata> products;
    for (const auto& [id, entry] : answer.items()) {
      Shared::InternalProductMetadata product;
      product.IsoCurrencyCode = entry.value("currency", "");
      product.LocalizedPrice = entry.value("price", 0.0);
      product.LocalizedPriceString = fmt::format("{:.2f} {}", product.LocalizedPrice, product.IsoCurrencyCode);
      _prices[id] = product.LocalizedPriceString;
      products.Set(id, std::move(product));
    }
    co_return Framework::Right(std::move(products));
  }

  Awaiter<Outcome> Purchase(std::string id, Customer customer) override {
    using Choice = LocalShopDialogViewModel::Choice;
    // Nobody is asked to pay for what can't be ordered yet.
    for (const DeviceOrder& order : Orders()) {
      if (order.Customer == customer.PublicId && order.Product == id)
        co_return co_await Fail(Outcome::Pending, "shop_pending");
    }
    const Json open = co_await Post("/pending", {{"product", id}, {"payload", customer.Token}});
    if (!open.is_object()) co_return co_await Fail(Outcome::Unreachable, "shop_closed");
    if (open.value("pending", false)) co_return co_await Fail(Outcome::Pending, "shop_pending");

    const Choice choice = co_await _dialog.Ask(_prices[id]);
    _journal.Write(fmt::format("shop: {} {}", Framework::EnumName(choice), id));
    if (choice == Choice::Cancel) co_return Outcome::Cancelled;
    if (choice == Choice::Fail) co_return co_await Fail(Outcome::Declined, "shop_declined");

    std::random_device random;
    const DeviceOrder order{fmt::format("{:08x}{:08x}{:08x}", random(), random(), random()), customer.PublicId, id,
                            choice == Choice::PayLater};
    std::vector<DeviceOrder> orders = Orders();
    orders.push_back(order);
    Keep(orders);
    const std::string state = co_await Send(order, customer.Token);
    if (state.empty()) co_return co_await Fail(Outcome::Unreachable, "shop_unreachable");
    if (state == "paid") co_return Outcome::Paid;
    if (state == "pending") co_return co_await Fail(Outcome::Pending, "shop_pending");
    co_return co_await Fail(Outcome::Declined, "shop_declined");
  }

  Awaiter<> DeliverPaid(Customer customer) override {
    for (const DeviceOrder& order : Orders()) {
      if (order.Customer == customer.PublicId) co_await Send(order, customer.Token);
    }
  }

 private:
  using Json = nlohmann::json;
  static constexpr int Attempts = 3, PatienceSeconds = 10;
  static constexpr const char* OrdersKey = "shop_orders";

  std::vector<DeviceOrder> Orders() const {
    return _preferences.GetObject<std::vector<DeviceOrder>>(OrdersKey).value_or(std::vector<DeviceOrder>());
  }
  void Keep(const std::vector<DeviceOrder>& orders) {
    _preferences.SetObject(OrdersKey, orders);
    _preferences.Save();
  }

  // The order's state. Empty when no answer is to be had: the order is kept, for it may have arrived or not.
  Awaiter<std::string> Send(DeviceOrder order, std::string token) {
    const Json answer = co_await Post(
        "/orders", {{"key", order.Key}, {"product", order.Product}, {"payload", token}, {"later", order.IsLater}});
    if (!answer.is_object()) co_return "";
    std::string state = answer.value("state", "refused");
    std::vector<DeviceOrder> orders = Orders();
    if (std::erase_if(orders, [&](const DeviceOrder& each) { return each.Key == order.Key; }) > 0) Keep(orders);
    co_return state;
  }

  Awaiter<Outcome> Fail(Outcome outcome, std::string_view term) {
    co_await _dialog.TellFailure(term);
    co_return outcome;
  }

  // Null when no answer is to be had, of which the player hears in time: only what has failed at once is sent again.
  Awaiter<Json> Post(std::string path, Json body) {
    const double end = Engine::Time::UnscaledNow() + PatienceSeconds;
    for (int attempt = 0; attempt < Attempts && Engine::Time::UnscaledNow() < end; ++attempt) {
      if (attempt > 0) co_await Engine::UnscaledSeconds(1);
      const double left = std::max(end - Engine::Time::UnscaledNow(), 1.0);
      const Engine::WebRequest request{
          .Method = "POST", .Url = _url + path, .Body = body.dump(), .TimeoutSeconds = static_cast<int>(left)};
      const Engine::WebResponse response = co_await _web.Send(request);
      if (response.Code == 200) co_return Json::parse(response.Body, nullptr, false);
    }
    co_return Json();
  }

  const std::string _url;
  Engine::WebRequests& _web;
  SdkJournal& _journal;
  LocalShopDialogViewModel& _dialog;
  std::map<std::string, std::string> _prices;
  PlayerPrefsWrapper _preferences;
};

const Services<LocalShopSdk, LocalShopDialogViewModel> services;

}  // namespace

Awaiter<LocalShopDialogViewModel::Choice> LocalShopDialogViewModel::Ask(std::string price) {
  _choice = Choice::Cancel;
  Model().Price.SetValue(TextHelper::LocalizeNumber(price));
  Model().HasFailed.SetValue(false);
  Show();
  co_await WaitUntilHidden();
  co_return _choice;
}

Awaiter<> LocalShopDialogViewModel::TellFailure(std::string_view term) {
  Model().Failure.SetValue(Engine::Localization::Translate(term));
  Model().HasFailed.SetValue(true);
  Show();
  co_await WaitUntilHidden();
}

void LocalShopDialogViewModel::HandleInstanceCreation() {
  OnCommand(Model().Pay, [this] { Choose(Choice::Pay); });
  OnCommand(Model().PayLater, [this] { Choose(Choice::PayLater); });
  OnCommand(Model().Fail, [this] { Choose(Choice::Fail); });
  OnCommand(Model().Cancel, [this] { Choose(Choice::Cancel); });
}

void LocalShopDialogViewModel::Choose(Choice choice) {
  if (!IsShowed()) return;
  _choice = choice;
  Hide();
}

}  // namespace Zendrik::Game
