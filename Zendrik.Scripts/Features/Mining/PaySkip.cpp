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

// On this screen, the player can buy a skip, with which they get several hours' supplies at once.
void PaySkipTimeAFKViewModel::HandleInstanceCreation() {
  using Engine::Localization;
  OnCommand(Model().Close, [this] { Hide(); });
  OnCommand(Model().SuccessBuy, [this] { Buy(); });  // the player has tapped the button to buy
  Keep(_payments.ProductPurchased.Listen(On<&PaySkipTimeAFKViewModel::OnProductPurchased>(this)));

  const std::string hours = std::to_string(IAfkMiningData::WholeHours(_mining.SkipPeriod()));
  Model().Description.SetValue(Localization::Translate(
      "offer_skip_autofarm_description", {{"TIME", hours}, {"METRIC", Localization::Translate("metric_hours")}}));
  StartTask(ShowPrice());
}

Awaiter<> PaySkipTimeAFKViewModel::ShowPrice() {
  const Shared::OfferDescription* const offer = _offers.TrySelectOffer();
  if (!offer) co_return;

  // Until the shop has named its prices, the button shows "…".
  Model().Price.SetValue(_payments.CostOf(*offer));
  co_await _payments.WaitInitialized();
  Model().Price.SetValue(_payments.CostOf(*offer));
}

void PaySkipTimeAFKViewModel::Buy() const {
  if (const Shared::OfferDescription* const offer = _offers.TrySelectOffer()) Forget(_payments.Buy(*offer));
}

// Called when the player gets anything that they have bought.
void PaySkipTimeAFKViewModel::OnProductPurchased() {
  const bool hasSkip = _user.GetCounter("bought_pay_skip_amount").Amount() > 0;
  if (!IsShowed() || !hasSkip) return;  // if the screen has been closed, the player can use the skip later
  Hide();
  OnSuccessfulBuy.Raise();  // AutoRewardPopUpNViewModel then uses the skip
}

}  // namespace Zendrik::Game
