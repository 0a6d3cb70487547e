#pragma once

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

// Through which every screen buys. Paying and getting are apart: the goods come when the server has sent the receipt,
// which may be a little before Buy is answered, after it, or in another run.
class PaymentFacade : public IScopeStarter<SessionInstaller>,
                      public IScopeTickable<SessionInstaller>,
                      public IDisposable {
 public:
  PaymentFacade(Shared::IUser& user, PaymentsManager& manager, ProductWaitActionHandler& receipts,
                UniversalRewardScreenViewModel& rewardScreen, IUIFeedbackContext& feedback, AnalyticsModel& analytics,
                UniversalConfirmPopupFacade& notices);
  ~PaymentFacade() override;

  // A product has been granted ...
  Framework::Event<> ProductPurchased;
  // ... and its reward screen is queued. Neither argument outlasts that screen.
  Framework::Event<const Shared::IAwardResult&, BasePopupExecutor&> AwardShowingPlaned;

  const Shared::StoreInfo& Store() const { return _manager.Store; }
  // Until the shop has named its prices, or has failed to. One that has failed before is asked again. No screen waits
  // for this before it shows.
  Awaiter<> WaitInitialized();
  // What the player reads on a button, also before there are prices.
  std::string CostOf(const Shared::OfferDescription& offer) const;
  // The player is told why nothing came of it.
  Awaiter<PurchaseResult> Buy(const Shared::OfferDescription& offer);
  // From a grant until its reward screen has gone, and the packs that were collected there.
  bool IsShowingAward() const { return _isDelivering.Value(); }

  Awaiter<> ScopeStartAsync(CancellationToken token) override;
  void ScopeTick() override;
  void Dispose() override;

 private:
  Awaiter<> Initialize();
  void TellWhy(const std::string& failure);
  Awaiter<> TellFailure();
  Awaiter<> Deliver(Shared::ProductData& product);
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
  Shared::OrFlag _isDelivering{false};
  bool _hasNews = true;
};
using IPaymentFacade = PaymentFacade;

}  // namespace Zendrik::Game
