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
    using Choice = LocalShopDialogViewModel::Choice;
    // Nobody is asked to pay for what can't be ordered yet.
    const Json open = co_await Post("/pending", {{"product", id}, {"payload", payload}});
    if (!open.is_object()) co_return co_await Fail(Outcome::Unreachable, "shop_closed");
    if (open.value("pending", false)) co_return Outcome::Pending;

    const Choice choice = co_await _dialog.Ask(_prices[id]);
    _journal.Write(fmt::format("shop: {} {}", Framework::EnumName(choice), id));
    if (choice == Choice::Cancel) co_return Outcome::Cancelled;
    if (choice == Choice::Fail) co_return co_await Fail(Outcome::Declined, "shop_declined");

    // By its key, an order that is sent again is the same order.
    std::random_device random;
    const Json order = {{"key", fmt::format("{:08x}{:08x}{:08x}", random(), random(), random())},
                        {"product", id},
                        {"payload", payload},
                        {"later", choice == Choice::PayLater}};
    const Json answer = co_await Post("/orders", order);
    if (!answer.is_object()) co_return co_await Fail(Outcome::Unreachable, "shop_unreachable");
    const std::string state = answer.value("state", "");
    if (state == "paid") co_return Outcome::Paid;
    if (state == "pending") co_return Outcome::Pending;
    co_return co_await Fail(Outcome::Declined, "shop_declined");
  }

 private:
  using Json = nlohmann::json;
  static constexpr int Attempts = 3, PatienceSeconds = 10;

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
