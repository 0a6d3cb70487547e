/*
 * Keeps the purchase limit and the countdown of an offer up to date on the screen. For the limit,
 * observers of the player's data write two numbers into properties, and each change of these
 * rewrites the label. For the countdown, a timer model's Update writes the remaining time into a
 * property that the timer view follows.
 */
#include "Zendrik.Scripts/Features/Store/Offers/OfferLimit.h"

#include <fmt/format.h>

#include "Engine/Interface/Text.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Purchases/OfferAmounts.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/RemainingTimeWrapper.h"

namespace Zendrik::Game {

std::unique_ptr<OfferLimitModel> OfferLimitModel::TryCreate(Shared::IUser& user,
                                                            const Shared::OfferDescription& offer) {
  // Look for a part of the requirement that compares how often the player has bought the offer with another amount, as
  // in "bought less than 3 times".
  const auto isBoughtAmount = [](const Shared::AmountPointer& amount) {
    return dynamic_cast<const Shared::OfferBoughtAmount*>(amount.get()) != nullptr;
  };
  const auto limitsPurchases = [&](const Shared::AmountRequirement& comparison) {
    return isBoughtAmount(comparison.First) || isBoughtAmount(comparison.Second);
  };
  const auto* const comparison = Shared::TryGet<Shared::AmountRequirement>(*offer.Requirement, limitsPurchases);
  if (!comparison) return nullptr;

  // The count may be on either side of the comparison: both "bought < 3" and "3 > bought" give the
  // limit 3.
  const Shared::Amount& limit = isBoughtAmount(comparison->First) ? *comparison->Second : *comparison->First;
  return std::make_unique<OfferLimitModel>(user.GetOffer(offer.Id()), limit, user);
}

OfferLimitModel::OfferLimitModel(Shared::PurchasingOfferData& offer, const Shared::Amount& limit, Shared::IUser& user) {
  // The observers keep this function, so the offer's data, the limit and the user must outlive the
  // model. The limit is an amount worked out for the user, so it can change too and needs its own
  // observer.
  const auto update = [this, &offer, &limit, &user] {
    BoughtField.SetValue(offer.BoughtAmount.Value());
    LimitField.SetValue(limit.GetLong(user));
  };
  // Fills both fields at once, as the observers report only later changes.
  update();
  _boughtObserver = std::make_unique<Shared::SharedDataObserver>(offer.BoughtAmount, update);
  _limitObserver = std::make_unique<Shared::SharedDataObserver>(limit, user, update);
}

// Defined here because the header only declares SharedDataObserver, and unique_ptr needs the
// complete type to delete it.
OfferLimitModel::~OfferLimitModel() = default;

std::string OfferLimitModel::Text() const {
  // With a limit of 3 and 1 purchase, 2 are left, and the text ends in "2/3".
  const std::int64_t left = LimitField.Value() - BoughtField.Value();
  return fmt::format("{0}: {1}/{2}", Translate("buy_limit"), left, LimitField.Value());
}

// Shows on the label how often the player can still buy the offer, and updates it after each change.
void FollowLimit(Bindings& bindings, const OfferLimitModel* limit, const Ref<Engine::Text>& label) {
  label->Owner().SetActive(limit != nullptr);
  if (!limit) return;

  // The parameter is ignored, since the text needs both numbers whichever of them has changed. The
  // pointer to the limit must stay valid as long as the bindings.
  const auto show = [limit, label](std::int64_t) { label->SetText(limit->Text()); };
  bindings.Follow(limit->BoughtField, show);
  bindings.Follow(limit->LimitField, show);
  // A new language changes the text but neither number, so the label needs this separate trigger.
  bindings.Listen(Engine::Localization::LanguageChanged(), [show] { show(0); });
}

void ScheduleTimerModel::Update() {
  // Works out the time afresh from the schedule instead of subtracting from the last value, so
  // errors don't add up between updates.
  TimeField.SetValue(ScheduleTimeWrapper(_user, Schedule).GetRemainingTime());
}

void TimerCounterModel::Update() {
  TimeField.SetValue(TimeSpan(Data.Amount()));
}

void FollowTimer(Bindings& bindings, const TimerModel* timer, const Ref<TimerView>& view) {
  if (!timer) {  // the player can buy the offer at any time
    view->Owner().SetActive(false);
    return;
  }
  bindings.Follow(timer->TimeField, [view](const TimeSpan& left) { view->Set(left); });
}

}  // namespace Zendrik::Game
