#pragma once

#include <set>
#include <string>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentsManager.h"
#include "Zendrik.Scripts/Interface/Dialogs/UniversalConfirmPopup.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Shared {
struct IAwardResult;
struct ReceiptData;
class SharedDataObserver;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class AnalyticsModel;
class BasePopupExecutor;
struct IUIFeedbackContext;
class ProductWaitActionHandler;
class UniversalRewardScreenViewModel;

// Sells offers. Every screen on which the player can buy something uses this class.
//
// A purchase has two parts. Buy lets the player pay, and returns when the payment is over. The player gets the product
// when the server has sent the receipt. Usually, the receipt comes at about the same time. But if the connection is
// lost, it may only come after the game has been started again. Either way, this class shows the reward screen by
// itself.
class PaymentFacade : public IScopeStarter<SessionInstaller>,
                      public IScopeTickable<SessionInstaller>,
                      public IDisposable {
 public:
  PaymentFacade(Shared::IUser& user, PaymentsManager& manager, ProductWaitActionHandler& receipts,
                UniversalRewardScreenViewModel& rewardScreen, IUIFeedbackContext& feedback, AnalyticsModel& analytics,
                UniversalConfirmPopupFacade& notices);
  ~PaymentFacade() override;

  Framework::Event<> ProductPurchased;
  // Raised when the reward screen of a product is queued as a popup. The arguments are what the player has got, and the
  // popup. Both are destroyed when the popup is over.
  Framework::Event<const Shared::IAwardResult&, BasePopupExecutor&> AwardShowingPlaned;

  const Shared::StoreInfo& Store() const { return _manager.Store; }
  // Waits until the shop has named its prices, or has failed to do so. If an earlier attempt has failed, asks the shop
  // again. A screen should open without waiting for this, and update its prices afterwards.
  Awaiter<> WaitInitialized();
  // Returns a text such as "4.99 USD", or "…" while the shop's prices are loading.
  std::string CostOf(const Shared::OfferDescription& offer) const;
  // If the payment fails, the player is told so.
  Awaiter<PurchaseResult> Buy(const Shared::OfferDescription& offer);
  // Returns true from when the player begins to buy something until it comes, or until `Buy` fails. Also returns true
  // while a receipt waits for the player to come back.
  bool IsBuying() const { return _hasNews || !_bought.empty(); }
  // Returns true from when the player gets a product until they have closed its reward screen, and have opened the
  // packs of cards that were in it.
  bool IsShowingAward() const { return _isDelivering.Value(); }

  Awaiter<> ScopeStartAsync(CancellationToken token) override;
  void ScopeTick() override;
  void Dispose() override;

 private:
  Awaiter<> Initialize();
  Awaiter<> TellFailure();
  Awaiter<> Deliver(Shared::ProductData& product);
  Awaiter<> ShowAward(const Shared::IAwardResult& award);
  void OnDelivered(const Shared::ProductData& product, const Shared::ReceiptData& receipt);
  void Report(const Shared::ProductData& product, const Shared::ReceiptData& receipt);

  Shared::IUser& _user;
  PaymentsManager& _manager;
  ProductWaitActionHandler& _receipts;
  UniversalRewardScreenViewModel& _rewardScreen;
  IUIFeedbackContext& _feedback;
  AnalyticsModel& _analytics;
  UniversalConfirmPopupFacade& _notices;
  Framework::Deferred<> _initialized;
  std::unique_ptr<Shared::SharedDataObserver> _products;
  std::set<std::string> _bought;  // the ids of the offers whose products haven't come yet
  Shared::OrFlag _isDelivering{false};
  // Whether ScopeTick has to look for receipts, which say that the player has paid for a product. This is true at
  // first, because a receipt may be left from the last time that the game ran.
  bool _hasNews = true;
};
using IPaymentFacade = PaymentFacade;

}  // namespace Zendrik::Game
