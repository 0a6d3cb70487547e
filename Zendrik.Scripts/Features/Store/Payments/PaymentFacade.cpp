#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"

#include <fmt/format.h>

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
#include "Zendrik.Scripts/Session/Running/Presence.h"

namespace Zendrik::Game {

// When the player has paid for a product, the server sends a receipt. This class puts the receipt into the player's
// state, where PaymentFacade finds it.
class ProductWaitActionHandler : public IStartable, public IDisposable {
 public:
  ProductWaitActionHandler(Shared::ClientEvents& events, Shared::IUser& user) : _events(events), _user(user) {}

  // The payments for which the player has got the product since the game was started. The server may send the receipt
  // of such a payment again, until it has heard that the player has the product.
  std::set<std::string> GrantedPayments;

  void Start() override {
    _purchases = _events.ProductPurchased.Handler.Listen(Framework::On<&ProductWaitActionHandler::Handle>(this));
  }
  void Dispose() override { _purchases = {}; }

 private:
  // IsPending means that the state already contains a receipt for the same product.
  void Handle(const Shared::ProductPurchasedEventData& data) {
    const std::string id = data.ProductId.Value().value_or("");
    if (!_user.Metadata().Products.TryGet(id)) {  // an update may have removed what somebody had just paid for
      return Engine::Logger::LogError(fmt::format("There is no product \"{}\", for which a receipt has come", id));
    }
    Shared::ProductData& product = _user.GetProduct(id);
    const bool isGranted = GrantedPayments.contains(data.Receipt.PaymentId.Value().value_or(""));
    if (!product.Receipt.IsPending() && !isGranted) product.SetReceipt(data.Receipt);
  }

  Shared::ClientEvents& _events;
  Shared::IUser& _user;
  Framework::Subscription _purchases;
};

namespace {

const Services<ProductWaitActionHandler, PaymentFacade> services;

bool NeedsNoMessage(const std::string& failure) {
  const bool isOwnDoing = failure == "error_cancel_purchase" || failure == "error_already_paying";
  // The shop has already told the player in a dialog: the payment isn't finished yet ("error_pending_order"), or it was
  // declined or couldn't be sent ("error_unknown"). "error_unknown" can also mean that the shop hasn't answered. Then
  // the player isn't told anything, because they may have paid.
  const bool hasShopTold = failure == "error_pending_order" || failure == "error_unknown";
  return isOwnDoing || hasShopTold;
}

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
  Forget(Initialize());            // asks the shop for its prices
  Forget(_manager.DeliverPaid());  // tells the game server of payments that it hasn't heard of yet

  // A receipt that comes from the server is stored among the player's products. So when the products change, ScopeTick
  // looks for a receipt there.
  _products = std::make_unique<Shared::SharedDataObserver>(_user.Products(), [this] { _hasNews = true; });
  co_return;
}

Awaiter<> PaymentFacade::Initialize() {
  co_await _manager.Init();
  _initialized.Complete();
}

Awaiter<> PaymentFacade::WaitInitialized() {
  if (_manager.InitializerStatus() == PaymentsManagerInitializationStatus::Fail) {
    _initialized = {};     // so that the caller waits for the new attempt
    Forget(Initialize());  // completes _initialized in the end
  }
  return _initialized.GetAwaiter();
}

std::string PaymentFacade::CostOf(const Shared::OfferDescription& offer) const {
  const bool arePricesLoading = _manager.InitializerStatus() == PaymentsManagerInitializationStatus::InProcess;
  if (arePricesLoading && !IsFree(offer)) return "…";
  return FormattedCost(_user, offer);
}

Awaiter<PurchaseResult> PaymentFacade::Buy(const Shared::OfferDescription& offer) {
  // The offer stays in _bought until its product comes, which may be before this function ends.
  const bool isFirst = _bought.insert(offer.Id()).second;
  PurchaseResult result = co_await _manager.Buy(offer);
  if (result.IsRight()) co_return result;

  // While the product is on its way, the server refuses another purchase. To say then that nothing was paid would be
  // wrong.
  if (isFirst) _bought.erase(offer.Id());
  if (isFirst && !NeedsNoMessage(result.AsLeft())) Forget(TellFailure());
  co_return result;
}

Awaiter<> PaymentFacade::TellFailure() {
  co_await UniversalConfirmPopupVariants::TellPurchaseFailed(*co_await _notices.CreatePopUp());
}

// Products aren't given as soon as a receipt comes, because that may be in the middle of an action, and no other action
// must be made there.
void PaymentFacade::ScopeTick() {
  if (!_hasNews) return;  // no receipt can have come, because the player's products haven't changed
  if (!IsPlayerHere()) return;
  _hasNews = false;
  for (auto&& [description, product] : _user.Products()) {
    if (product.Receipt.IsPending()) Forget(Deliver(product));
  }
}

// Gives the player a product for which the receipt has come, and shows it on the reward screen.
Awaiter<> PaymentFacade::Deliver(Shared::ProductData& product) {
  _bought.erase(product.Receipt.OfferId.Value().value_or(""));
  const std::string& actionId = product.Description.ApplyAction;
  const Shared::ActionDescription* const action = _user.Metadata().Actions.TryGet(actionId);
  if (!action) {
    Engine::Logger::LogError("Can't found apply product action with id " + actionId);
    co_return;
  }

  // Until this function ends, IsShowingAward returns true, and notifications have to wait.
  Shared::ConstFlag delivers{true};
  _isDelivering.AddFlag(delivers);
  _feedback.GlobalNotificationsFlag.AddFlag(delivers);

  // The action gives the player the product. It also clears the receipt, which OnDelivered still needs, so copy that.
  Shared::ReceiptData receipt;
  receipt.Set(product.Receipt);
  const Shared::IMakeResult made = action->Make(_user);
  if (made.IsLeft()) {
    Engine::Logger::LogError("Can't apply product action with id " + actionId);
    co_return;
  }
  OnDelivered(product, receipt);
  co_await ShowAward(*made.AsRight().AwardResult);
}

Awaiter<> PaymentFacade::ShowAward(const Shared::IAwardResult& award) {
  // As soon as the reward screen is queued, AwardShowingPlaned tells the windows that sell offers to make room for it.
  const auto onQueued = [&](BasePopupExecutor& popup) { AwardShowingPlaned.Raise(award, popup); };
  co_await _rewardScreen.ShowAward(award, /*showing=*/{}, onQueued);
}

void PaymentFacade::OnDelivered(const Shared::ProductData& product, const Shared::ReceiptData& receipt) {
  // The server may send the same receipt again. Remember the payment, so that the player doesn't get the product twice.
  const std::string paymentId = receipt.PaymentId.Value().value_or("");
  if (!paymentId.empty()) _receipts.GrantedPayments.insert(paymentId);
  ProductPurchased.Raise();
  Report(product, receipt);
}

// If the game is killed before the server knows that the player has got the product, they get it again after the
// restart. This function is then called again for the same payment, but reports it only once.
void PaymentFacade::Report(const Shared::ProductData& product, const Shared::ReceiptData& receipt) {
  const std::string paymentId = receipt.PaymentId.Value().value_or("");
  const std::string key = "reported_payment_" + product.Description.Id();
  PlayerPrefsWrapper preferences;
  const bool isReported = !paymentId.empty() && preferences.GetString(key) == paymentId;
  if (isReported) return;

  _analytics.SendRealPaymentAnalytics(paymentId, static_cast<float>(receipt.Price.Value()), *receipt.OfferId.Value(),
                                      receipt.Currency.Value().value_or(""));
  preferences.SetString(key, paymentId);
  preferences.Save();
}

void PaymentFacade::Dispose() {
  _products = nullptr;
}

}  // namespace Zendrik::Game
