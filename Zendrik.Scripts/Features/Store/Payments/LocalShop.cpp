#include "Zendrik.Scripts/Features/Store/Payments/LocalShop.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <random>

#include "Engine/Frames/Waits.h"
#include "Engine/Text/Localization.h"
#include "Engine/Web/WebRequests.h"
#include "Zendrik.Scripts/Common/Texts/NumberText.h"
#include "Zendrik.Scripts/Session/Application/BuildSettings.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"
#include "Zendrik.Scripts/Session/Sdks/ShopSdk.h"

namespace Zendrik::Game {
namespace {

// Stands in for the device's shop. Its prices and its orders are kept by the local services.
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

  Awaiter<Outcome> Purchase(std::string id, std::string payload) override {
    const Outcome outcome = co_await Order(std::move(id), std::move(payload));
    if (outcome == Outcome::Declined) co_await _dialog.TellFailure("shop_declined");
    if (outcome == Outcome::Unreachable) co_await _dialog.TellFailure("shop_unreachable");
    co_return outcome;
  }

 private:
  using Json = nlohmann::json;
  static constexpr int Attempts = 3, TimeoutSeconds = 10;

  Awaiter<Outcome> Order(std::string id, std::string payload) {
    using Choice = LocalShopDialogViewModel::Choice;
    // Nobody is asked to pay for what can't be ordered yet.
    const Json open = co_await Post("/pending", {{"product", id}, {"payload", payload}});
    if (!open.is_object()) co_return Outcome::Unreachable;
    if (open.value("pending", false)) co_return Outcome::Pending;

    const Choice choice = co_await _dialog.Ask(_prices[id]);
    _journal.Write(fmt::format("shop: {} {}", Framework::EnumName(choice), id));
    if (choice == Choice::Cancel) co_return Outcome::Cancelled;
    if (choice == Choice::Fail) co_return Outcome::Declined;

    // By its key, an order that is sent again is the same order.
    std::random_device random;
    const Json order = {{"key", fmt::format("{:08x}{:08x}{:08x}", random(), random(), random())},
                        {"product", id},
                        {"payload", payload},
                        {"later", choice == Choice::PayLater}};
    const Json answer = co_await Post("/orders", order);
    if (!answer.is_object()) co_return Outcome::Unreachable;
    const std::string state = answer.value("state", "");
    co_return state == "paid" ? Outcome::Paid : state == "pending" ? Outcome::Pending : Outcome::Declined;
  }

  // Null when no answer is to be had.
  Awaiter<Json> Post(std::string path, Json body) {
    for (int attempt = 0; attempt < Attempts; ++attempt) {
      if (attempt > 0) co_await Engine::UnscaledSeconds(1);
      const Engine::WebRequest request{
          .Method = "POST", .Url = _url + path, .Body = body.dump(), .TimeoutSeconds = TimeoutSeconds};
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
