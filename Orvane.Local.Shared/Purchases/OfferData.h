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

struct PurchasingOfferData : CompositeData {
  static std::unique_ptr<PurchasingOfferData> CreateData(IUser& user, const OfferDescription& description);
  PurchasingOfferData(IUser& user, const OfferDescription& description) : User(user), Description(description) {}

  IUser& User;
  const OfferDescription& Description;
  LongData BoughtAmount{*this, "bought_amount", 0, MaxLong};  // since the last reset

  // Purchases are only counted between Attach and Detach, which are called when the player enters and leaves the game.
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

// When the schedule begins its next active range, such as the next day, the purchases are counted from 0 again.
struct LimitedOfferData : PurchasingOfferData {
  LimitedOfferData(IUser& user, const LimitedOfferDescription& description);

  ScheduleComponent Schedule;

 private:
  void OnAttach() override;
  void OnDetach() override { Schedule.Deactivate(); }
  void OnScheduleChanged(const ScheduleDescription&, const ScheduleState& state);
};

// A purchase starts a countdown. When it is over, this resets the offer, so that the player can get the gift again.
struct GiftOfferData : PurchasingOfferData {
  GiftOfferData(IUser& user, const GiftOfferDescription& description);

  const GiftOfferDescription& Description;
  ICounterData& CounterData;  // what is left of the countdown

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
  // The index of the offer that the player can take next. Once they have taken the last one, this is the number of
  // offers.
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
