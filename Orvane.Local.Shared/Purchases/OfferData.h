#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleComponent.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

namespace Zendrik::Shared {

// Counts the purchases of an offer's product.
struct PurchasingOfferData : CompositeData {
  static std::unique_ptr<PurchasingOfferData> CreateData(IUser& user, const OfferDescription& description);
  PurchasingOfferData(IUser& user, const OfferDescription& description) : User(user), Description(description) {}

  IUser& User;
  const OfferDescription& Description;
  LongData BoughtAmount{*this, "bought_amount", 0, MaxLong};  // since the last reset

  void Attach();
  void Detach();
  void Reset();

 protected:
  virtual void OnAttach() {}
  virtual void OnDetach() {}
  virtual void OnReset() {}
  virtual void OnProductPurchased() { BoughtAmount.SetValue(BoughtAmount.Value() + 1); }

 private:
  Framework::Subscription _purchased;
};

struct LimitedOfferData : PurchasingOfferData {
  LimitedOfferData(IUser& user, const LimitedOfferDescription& description);

  ScheduleComponent Schedule;

 private:
  void OnAttach() override;
  void OnDetach() override { Schedule.Deactivate(); }
  void OnScheduleChanged(const ScheduleDescription&, const ScheduleState& state);
};

struct GiftOfferData : PurchasingOfferData {
  GiftOfferData(IUser& user, const GiftOfferDescription& description);

  const GiftOfferDescription& Description;
  ICounterData& CounterData;  // the countdown

 private:
  void OnAttach() override;
  void OnDetach() override { _countdown.Deactivate(); }
  void OnReset() override { _countdown.Deactivate(); }
  void OnProductPurchased() override;
  void OnCounterChanged();

  Observer _countdown;
};

struct OfferCollectionData : CompositeData {
  OfferCollectionData(IUser& user, const OfferCollectionDescription& description);

  const OfferCollectionDescription& Description;
  // In the offers; a reward may set any number, and one outside of them means that none is current.
  IntData CurrentIndex{*this, "index", 0, std::max(static_cast<std::int32_t>(Description.OfferIds.size()), 1)};
  ScheduleComponent Schedule;

  void Attach();
  void Detach();
  void Reset() { CurrentIndex.SetValue(0); }

 private:
  void OnRequirementChanged(bool, bool isMet) { FollowSchedule(isMet); }
  void OnScheduleChanged(const ScheduleDescription&, const ScheduleState&) { Reset(); }
  void FollowSchedule(bool follows);

  IUser& _user;
  std::unique_ptr<StateObserver> _requirement;
};

}  // namespace Zendrik::Shared
