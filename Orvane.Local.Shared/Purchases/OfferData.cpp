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
  if (const auto* gift = dynamic_cast<const GiftOfferDescription*>(&description)) {
    return std::make_unique<GiftOfferData>(user, *gift);
  }
  return std::make_unique<PurchasingOfferData>(user, description);
}

void PurchasingOfferData::Attach() {
  ProductData& product = User.GetProduct(Description.Product);
  _purchased = product.OnPurchased.Listen(On<&PurchasingOfferData::OnProductPurchased>(this));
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
  // If the schedule has moved on while the player was away, for example to the next day, they can buy the offer again.
  if (Schedule.IsChanged()) Reset();
  Schedule.Activate();
}

// The player can buy the offer again in each active range.
void LimitedOfferData::OnScheduleChanged(const ScheduleDescription&, const ScheduleState& state) {
  const bool isActive = state.RangeState.Type == ScheduleRangeType::Active;
  if (isActive) Reset();
}

GiftOfferData::GiftOfferData(IUser& user, const GiftOfferDescription& description)
    : PurchasingOfferData(user, description),
      Description(description),
      CounterData(user.GetCounter(description.Counter)) {
  // After a purchase, CounterData counts down to the next gift. _countdown observes this, and also the time, because a
  // counter that counts down by the clock only changes when somebody reads it.
  _countdown.AddDependedData(CounterData)
      .AddDependedData(user.Time().CurrentTime)
      .OnUpdated.Subscribe(On<&GiftOfferData::OnCounterChanged>(this));
}

void GiftOfferData::OnAttach() {
  // A purchase has begun the countdown to the next gift. If the countdown has ended while the player was away, they can
  // have the gift now. Activate calls OnCounterChanged, which checks this.
  const bool wasBought = BoughtAmount.Value() > 0;
  if (wasBought) _countdown.Activate();
}

void GiftOfferData::OnProductPurchased() {
  PurchasingOfferData::OnProductPurchased();
  CounterData.SetAmount(Description.CounterInterval->GetLong(User));
  _countdown.Activate();
}

// When the countdown is over, the player can have the gift again.
void GiftOfferData::OnCounterChanged() {
  const bool isOver = CounterData.Amount() < 1;
  if (isOver) Reset();
}

OfferCollectionData::OfferCollectionData(IUser& user, const OfferCollectionDescription& description)
    : Description(description), Schedule(*this, "schedule", user, description.Schedule), _user(user) {
  Schedule.OnChanged.Subscribe(On<&OfferCollectionData::OnScheduleChanged>(this));
}

// From now on, the player starts over with the first offer whenever the schedule moves on, but only while the
// requirement is met.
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

// The player gets the offers of a collection one after another. While it follows its schedule, it starts over with the
// first offer whenever the schedule moves on.
void OfferCollectionData::FollowSchedule(bool follows) {
  if (follows) {
    Schedule.Activate();
  } else {
    Schedule.Deactivate();
  }
}

}  // namespace Zendrik::Shared
