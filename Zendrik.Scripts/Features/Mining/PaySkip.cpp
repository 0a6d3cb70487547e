#include "Zendrik.Scripts/Features/Mining/PaySkip.h"

#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"

namespace Zendrik::Game {
namespace {

const Services<PaySkipTimeAFKViewModel> services;

}  // namespace

PaySkipTimeAFKViewModel::PaySkipTimeAFKViewModel(BlurController& blur, Shared::IUser& user, IAfkMiningData& mining,
                                                 AFKPaymentService& offers, PaymentFacade& payments)
    : BlurSingletonViewModel(blur), _user(user), _mining(mining), _offers(offers), _payments(payments) {}

void PaySkipTimeAFKViewModel::HandleInstanceCreation() {
  using Engine::Localization;
  OnCommand(Model().Close, [this] { Hide(); });
  OnCommand(Model().SuccessBuy, [this] { Forget(Buy()); });
  Keep(_payments.ProductPurchased.Listen(On<&PaySkipTimeAFKViewModel::OnProductPurchased>(this)));

  const std::string hours = std::to_string(IAfkMiningData::WholeHours(_mining.SkipPeriod()));
  Model().Description.SetValue(Localization::Translate(
      "offer_skip_autofarm_description", {{"TIME", hours}, {"METRIC", Localization::Translate("metric_hours")}}));
  StartTask(ShowPrice());
}

Awaiter<> PaySkipTimeAFKViewModel::ShowPrice() {
  const Shared::OfferDescription* const offer = _offers.TrySelectOffer();
  if (!offer) co_return;
  Model().Price.SetValue(_payments.CostOf(*offer));
  co_await _payments.WaitInitialized();
  Model().Price.SetValue(_payments.CostOf(*offer));
}

Awaiter<> PaySkipTimeAFKViewModel::Buy() {
  const Shared::OfferDescription* const offer = _offers.TrySelectOffer();
  if (!offer || std::exchange(_isPaying, true)) co_return;
  co_await _payments.Buy(*offer);
  _isPaying = false;
}

// It may be some other product.
void PaySkipTimeAFKViewModel::OnProductPurchased() {
  if (!IsShowed() || _user.GetCounter("bought_pay_skip_amount").Amount() < 1) return;
  Hide();
  OnSuccessfulBuy.Raise();
}

}  // namespace Zendrik::Game
