#include "Orvane.Local.Shared/Purchases/OfferData.h"

#include <memory>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Purchases/ProductData.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

using Framework::On;

std::unique_ptr<PurchasingOfferData> PurchasingOfferData::CreateData(IUser& user, const OfferDescription& description) {
  if (const auto* limited = dynamic_cast<const LimitedOfferDescription*>(&description)) {
    return std::make_unique<LimitedOfferData>(user, *limited);
  }
  if (const auto* gift = dynamic_cast<const GiftOfferDescription*>(&description))
    return std::make_unique<GiftOfferData>(user, *gift);
  return std::make_unique<PurchasingOfferData>(user, description);
}

void PurchasingOfferData::Attach() {
  _purchased =
      User.GetProduct(Description.Product).OnPurchased.Listen(On<&PurchasingOfferData::OnProductPurchased>(this));
  OnAttach();
}

void PurchasingOfferData::Detach() {
  _purchased = {};
  OnDetach();
}

void PurchasingOfferData::Reset() {
  BoughtAmount.SetValue(0);
  OnReset();
}

LimitedOfferData::LimitedOfferData(IUser& user, const LimitedOfferDescription& description)
    : PurchasingOfferData(user, description), Schedule(*this, "schedule", user, description.Schedule) {
  Schedule.OnChanged.Subscribe(On<&LimitedOfferData::OnScheduleChanged>(this));
}

void LimitedOfferData::OnAttach() {
  if (Schedule.IsChanged()) Reset();
  Schedule.Activate();
}

void LimitedOfferData::OnScheduleChanged(const ScheduleDescription&, const ScheduleState& state) {
  if (state.RangeState.Type == ScheduleRangeType::Active) Reset();
}

GiftOfferData::GiftOfferData(IUser& user, const GiftOfferDescription& description)
    : PurchasingOfferData(user, description),
      Description(description),
      CounterData(user.GetCounter(description.Counter)) {
  // A counter that falls by the clock does so only when it is read.
  _countdown.AddDependedData(CounterData)
      .AddDependedData(user.Time().CurrentTime)
      .OnUpdated.Subscribe(On<&GiftOfferData::OnCounterChanged>(this));
}

void GiftOfferData::OnAttach() {
  // The countdown of an earlier session goes on, or has run out meanwhile.
  if (BoughtAmount.Value() > 0) _countdown.Activate();
}

void GiftOfferData::OnProductPurchased() {
  PurchasingOfferData::OnProductPurchased();
  CounterData.SetAmount(Description.CounterInterval->GetLong(User));
  _countdown.Activate();
}

void GiftOfferData::OnCounterChanged() {
  if (CounterData.Amount() < 1) Reset();
}

OfferCollectionData::OfferCollectionData(IUser& user, const OfferCollectionDescription& description)
    : Description(description), Schedule(*this, "schedule", user, description.Schedule), _user(user) {
  Schedule.OnChanged.Subscribe(On<&OfferCollectionData::OnScheduleChanged>(this));
}

void OfferCollectionData::Attach() {
  _requirement = Description.Requirement->Observe(_user);
  _requirement->Activate();
  _requirement->OnValueChanged.Subscribe(On<&OfferCollectionData::OnRequirementChanged>(this));
  FollowSchedule(Description.Requirement->IsMet(_user));
}

void OfferCollectionData::Detach() {
  _requirement = nullptr;
  Schedule.Deactivate();
}

void OfferCollectionData::FollowSchedule(bool follows) {
  follows ? Schedule.Activate() : Schedule.Deactivate();
}

}  // namespace Zendrik::Shared
