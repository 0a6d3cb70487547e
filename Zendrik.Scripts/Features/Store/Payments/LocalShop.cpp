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
#include "Zendrik.Scripts/Session/Sdks/AnswerOf.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"
#include "Zendrik.Scripts/Session/Sdks/ShopSdk.h"

namespace Zendrik::Game {
namespace {

// An order that the player has made on this device. It is stored here until the shop has confirmed it, so that it isn't
// lost with the connection.
struct DeviceOrder {
  std::string Key;  // tells the shop that an order which is sent twice is the same one
  std::int64_t Customer = 0;
  std::string Product;
  bool IsLater = false;  // whether the player has chosen to pay later

  static constexpr Framework::Members<&DeviceOrder::Key, &DeviceOrder::Customer, &DeviceOrder::Product,
                                      &DeviceOrder::IsLater>
      DeclareFields{};
};

// Takes the place of a phone's shop. A local service keeps the prices and the orders, and this class asks the service
// for them over HTTP.
class LocalShopSdk final : public IShopSdk, public Service {
 public:
  LocalShopSdk(const BuildSettings& settings, Engine::WebRequests& web, SdkJournal& journal,
               LocalShopDialogViewModel& dialog)
      : _url(settings.ShopUrl), _web(web), _journal(journal), _dialog(dialog) {}

  // The answer of the local service looks like {"energy_1": {"price": 4.99, "currency": "USD"}}.
  Awaiter<Products> FetchProducts(std::vector<std::string> ids) override {
    const Json answer = co_await Post("/products", ids);
    if (!answer.is_object()) co_return Framework::Left("the shop does not answer");

    Framework::OrderedMap<std::string, Shared::InternalProductMetadata> products;
    for (const auto& [id, entry] : answer.items()) {
      Shared::InternalProductMetadata product;
      product.IsoCurrencyCode = entry.value("currency", "");
      product.LocalizedPrice = entry.value("price", 0.0);
      product.LocalizedPriceString = fmt::format("{:.2f} {}", product.LocalizedPrice, product.IsoCurrencyCode);
      _prices[id] = product.LocalizedPriceString;  // Purchase shows it in the dialog
      products.Set(id, std::move(product));
    }
    co_return Framework::Right(std::move(products));
  }

  Awaiter<Outcome> Purchase(std::string id, Customer customer) override {
    // The player can't order the same product again while the payment for an earlier order isn't finished.
    const EarlierOrder earlier = co_await FindEarlierOrder(id, customer);
    if (earlier == EarlierOrder::Unknown) co_return co_await TellFailure(Outcome::Unreachable, "shop_closed");
    if (earlier == EarlierOrder::Open) co_return co_await TellFailure(Outcome::Pending, "shop_pending");

    // There is no real payment on this machine, so the player also chooses whether it fails.
    using Choice = LocalShopDialogViewModel::Choice;
    const Choice choice = co_await _dialog.Ask(_prices[id]);
    _journal.Write(fmt::format("shop: {} {}", Framework::EnumName(choice), id));  // `--watch-sdks` shows this
    if (choice == Choice::Cancel) co_return Outcome::Cancelled;
    if (choice == Choice::Fail) co_return co_await TellFailure(Outcome::Declined, "shop_declined");

    const DeviceOrder order{
        .Key = NewOrderKey(), .Customer = customer.PublicId, .Product = id, .IsLater = choice == Choice::PayLater};
    co_return co_await PlaceOrder(order, customer.Token);
  }

  // Sends the customer's orders that the shop hasn't confirmed yet.
  Awaiter<> DeliverPaid(Customer customer) override {
    for (const DeviceOrder& order : LoadOrders()) {
      if (order.Customer == customer.PublicId) co_await Send(order, customer.Token);
    }
  }

 private:
  using Json = nlohmann::json;
  static constexpr const char* OrdersKey = "shop_orders";

  static std::string NewOrderKey() {
    std::random_device random;
    return fmt::format("{:08x}{:08x}{:08x}", random(), random(), random());
  }

  std::vector<DeviceOrder> LoadOrders() const {
    return _preferences.GetObject<std::vector<DeviceOrder>>(OrdersKey).value_or(std::vector<DeviceOrder>());
  }
  void StoreOrders(const std::vector<DeviceOrder>& orders) {
    _preferences.SetObject(OrdersKey, orders);
    _preferences.Save();
  }
  bool HasUnsentOrder(const std::string& product, const Customer& customer) const {
    for (const DeviceOrder& order : LoadOrders()) {
      if (order.Customer == customer.PublicId && order.Product == product) return true;
    }
    return false;
  }

  // Open means that the customer has already ordered a product, and that the payment isn't finished yet. Unknown means
  // that the shop doesn't answer.
  enum class EarlierOrder { None, Open, Unknown };

  // This device knows the orders that it couldn't send yet, and the shop knows all others.
  Awaiter<EarlierOrder> FindEarlierOrder(std::string product, Customer customer) {
    if (HasUnsentOrder(product, customer)) co_return EarlierOrder::Open;
    const Json answer = co_await Post("/pending", {{"product", product}, {"payload", customer.Token}});
    if (!answer.is_object()) co_return EarlierOrder::Unknown;
    const bool isOrderOpen = answer.value("pending", false);
    co_return isOrderOpen ? EarlierOrder::Open : EarlierOrder::None;
  }

  // `token` tells the shop who pays.
  Awaiter<Outcome> PlaceOrder(DeviceOrder order, std::string token) {
    // Store the order before it is sent. When the shop has the order, Send removes it. If it gets lost on its way,
    // DeliverPaid sends it again.
    std::vector<DeviceOrder> orders = LoadOrders();
    orders.push_back(order);
    StoreOrders(orders);

    const std::string state = co_await Send(order, token);
    if (state.empty()) co_return co_await TellFailure(Outcome::Unreachable, "shop_unreachable");
    if (state == "paid") co_return Outcome::Paid;
    if (state == "pending") co_return co_await TellFailure(Outcome::Pending, "shop_pending");
    co_return co_await TellFailure(Outcome::Declined, "shop_declined");
  }

  // Sends an order to the shop, and returns "paid", "refused", or "pending" if the player pays later. Returns an empty
  // text if the shop doesn't answer. `token` tells the shop who the player is; it expects this under the name
  // "payload".
  Awaiter<std::string> Send(DeviceOrder order, std::string token) {
    // This order may have been sent before. The shop then recognises it by its key.
    const Json answer = co_await Post(
        "/orders", {{"key", order.Key}, {"product", order.Product}, {"payload", token}, {"later", order.IsLater}});
    if (!answer.is_object()) co_return "";  // the order stays on this device, and DeliverPaid sends it again

    // The shop has the order now, so remove it from this device.
    std::string state = answer.value("state", "refused");
    std::vector<DeviceOrder> orders = LoadOrders();
    const auto removed = std::erase_if(orders, [&](const DeviceOrder& each) { return each.Key == order.Key; });
    if (removed > 0) StoreOrders(orders);
    co_return state;
  }

  Awaiter<Outcome> TellFailure(Outcome outcome, std::string_view term) {
    co_await _dialog.TellFailure(term);
    co_return outcome;
  }

  // Returns an object if the shop has answered. Otherwise, the result is something else, such as null.
  Awaiter<Json> Post(std::string path, Json body) {
    constexpr int maxAttempts = 3, patienceSeconds = 10;
    const double end = Engine::Time::UnscaledNow() + patienceSeconds;
    for (int attempt = 0; attempt < maxAttempts && Engine::Time::UnscaledNow() < end; ++attempt) {
      if (attempt > 0) co_await Engine::UnscaledSeconds(1);
      const double secondsLeft = std::max(end - Engine::Time::UnscaledNow(), 1.0);
      const Engine::WebRequest request{
          .Method = "POST", .Url = _url + path, .Body = body.dump(), .TimeoutSeconds = static_cast<int>(secondsLeft)};
      const Engine::WebResponse response = co_await _web.Send(request);
      constexpr bool throwsErrors = false;  // if the answer isn't JSON, the result is no object either
      if (response.Code == 200) co_return Json::parse(response.Body, nullptr, throwsErrors);
    }
    co_return Json();
  }

  const std::string _url;
  Engine::WebRequests& _web;
  SdkJournal& _journal;
  LocalShopDialogViewModel& _dialog;
  std::map<std::string, std::string> _prices;  // the texts that the dialog shows, such as "4.99 USD"
  PlayerPrefsWrapper _preferences;
};

const Services<LocalShopSdk, LocalShopDialogViewModel> services;

}  // namespace

// Asks the player how the payment should go.
Awaiter<LocalShopDialogViewModel::Choice> LocalShopDialogViewModel::Ask(std::string price) {
  const OpenForm form;  // stops the timeout of the payment for as long as the player takes
  _choice = Choice::Cancel;
  Model().Price.SetValue(TextHelper::LocalizeNumber(price));
  Model().HasFailed.SetValue(false);  // the dialog also tells of failures, by TellFailure
  Show();
  co_await WaitUntilHidden();
  co_return _choice;
}

Awaiter<> LocalShopDialogViewModel::TellFailure(std::string_view term) {
  const OpenForm form;  // stops the timeout of the payment while the player reads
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
  if (!IsShowed()) return;  // the dialog is already closing, and only the first choice counts
  _choice = choice;
  Hide();
}

}  // namespace Zendrik::Game
