#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"

#include <set>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Store/Payments/OfferGoods.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {

// Puts the receipts that the server sends into the player's state.
class ProductWaitActionHandler : public IStartable, public IDisposable {
 public:
  ProductWaitActionHandler(Shared::ClientEvents& events, Shared::IUser& user) : _events(events), _user(user) {}

  // The server sends a receipt again while it has not heard of the grant, which may be on its way.
  std::set<std::string> GrantedPayments;

  void Start() override {
    _purchases = _events.ProductPurchased.Handler.Listen(Framework::On<&ProductWaitActionHandler::Handle>(this));
  }
  void Dispose() override { _purchases = {}; }

 private:
  void Handle(const Shared::ProductPurchasedEventData& data) {
    Shared::ProductData& product = _user.GetProduct(data.ProductId.Value().value_or(""));
    if (product.Receipt.IsPending() || GrantedPayments.contains(data.Receipt.PaymentId.Value().value_or(""))) return;
    product.SetReceipt(data.Receipt);
  }

  Shared::ClientEvents& _events;
  Shared::IUser& _user;
  Framework::Subscription _purchases;
};

namespace {

const Services<ProductWaitActionHandler, PaymentFacade> services;

}  // namespace

PaymentFacade::PaymentFacade(Shared::IUser& user, PaymentsManager& manager, ProductWaitActionHandler& receipts,
                             UniversalRewardScreenViewModel& rewardScreen, IUIFeedbackContext& feedback,
                             AnalyticsModel& analytics, UniversalConfirmPopupFacade& notices)
    : _user(user),
      _manager(manager),
      _receipts(receipts),
      _rewardScreen(rewardScreen),
      _feedback(feedback),
      _analytics(analytics),
      _notices(notices) {}

PaymentFacade::~PaymentFacade() = default;

Awaiter<> PaymentFacade::ScopeStartAsync(CancellationToken) {
  Forget(Initialize());
  Forget(_manager.DeliverPaid());
  _products = std::make_unique<Shared::SharedDataObserver>(_user.Products(), [this] { _hasNews = true; });
  co_return;
}

Awaiter<> PaymentFacade::Initialize() {
  co_await _manager.Init();
  _initialized.Complete();
}

Awaiter<> PaymentFacade::WaitInitialized() {
  if (_manager.InitializerStatus() == PaymentsManagerInitializationStatus::Fail) {
    _initialized = {};
    Forget(Initialize());
  }
  return _initialized.GetAwaiter();
}

std::string PaymentFacade::CostOf(const Shared::OfferDescription& offer) const {
  const bool isAsking = _manager.InitializerStatus() == PaymentsManagerInitializationStatus::InProcess;
  return isAsking && !IsFree(offer) ? "…" : FormattedCost(_user, offer);
}

Awaiter<PurchaseResult> PaymentFacade::Buy(const Shared::OfferDescription& offer) {
  PurchaseResult result = co_await _manager.Buy(offer);
  if (result.IsLeft()) TellWhy(result.AsLeft());
  co_return result;
}

void PaymentFacade::TellWhy(const std::string& failure) {
  // The player has done it, or the shop has told them itself.
  for (const char* known : {"error_cancel_purchase", "error_already_paying", "error_pending_order", "error_unknown"}) {
    if (failure == known) return;
  }
  Forget(TellFailure());
}

Awaiter<> PaymentFacade::TellFailure() {
  co_await UniversalConfirmPopupVariants::TellPurchaseFailed(*co_await _notices.CreatePopUp());
}

void PaymentFacade::ScopeTick() {
  if (!std::exchange(_hasNews, false)) return;
  for (auto&& [description, product] : _user.Products()) {
    if (product.Receipt.IsPending()) Forget(Deliver(product));
  }
}

Awaiter<> PaymentFacade::Deliver(Shared::ProductData& product) {
  const std::string& actionId = product.Description.ApplyAction;
  const Shared::ActionDescription* const action = _user.Metadata().Actions.TryGet(actionId);
  if (!action) co_return Engine::Logger::LogError("Can't found apply product action with id " + actionId);

  Shared::ReceiptData receipt;
  receipt.Set(product.Receipt);
  Shared::ConstFlag delivers{true};
  _isDelivering.AddFlag(delivers);
  _feedback.GlobalNotificationsFlag.AddFlag(delivers);
  const Shared::IMakeResult made = action->Make(_user);
  if (made.IsLeft()) co_return Engine::Logger::LogError("Can't apply product action with id " + actionId);

  const std::string paymentId = receipt.PaymentId.Value().value_or("");
  if (!paymentId.empty()) _receipts.GrantedPayments.insert(paymentId);
  ProductPurchased.Raise();
  Report(product, receipt);

  // A skip of the mine has nothing to show until it is used.
  const Shared::IAwardResult& award = *made.AsRight().AwardResult;
  co_await _rewardScreen.ShowAward(award, {},
                                   [&](BasePopupExecutor& popup) { AwardShowingPlaned.Raise(award, popup); });
}

// A payment whose grant was lost when the game was killed is granted again, but it is one payment.
void PaymentFacade::Report(const Shared::ProductData& product, const Shared::ReceiptData& receipt) {
  const std::string paymentId = receipt.PaymentId.Value().value_or("");
  const std::string key = "reported_payment_" + product.Description.Id();
  PlayerPrefsWrapper preferences;
  if (!paymentId.empty() && preferences.GetString(key) == paymentId) return;
  _analytics.SendRealPaymentAnalytics(paymentId, static_cast<float>(receipt.Price.Value()), *receipt.OfferId.Value(),
                                      receipt.Currency.Value().value_or(""));
  preferences.SetString(key, paymentId);
  preferences.Save();
}

void PaymentFacade::Dispose() {
  _products = nullptr;
}

}  // namespace Zendrik::Game
