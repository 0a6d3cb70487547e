#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/ValueViews/TimerModel.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace Zendrik::Shared {
struct Amount;
class SharedDataObserver;
}  // namespace Zendrik::Shared

// Tells the player how often they can still buy an offer, and how much time they have for it.
namespace Zendrik::Game {

class OfferLimitModel {
 public:
  // Returns null if there is no limit. The limit is a part of the requirement, such as "bought less than 3 times".
  static std::unique_ptr<OfferLimitModel> TryCreate(Shared::IUser& user, const Shared::OfferDescription& offer);

  OfferLimitModel(Shared::PurchasingOfferData& offer, const Shared::Amount& limit, Shared::IUser& user);
  ~OfferLimitModel();

  Property<std::int64_t> BoughtField, LimitField;

  // Returns a text such as "Left: 2/3".
  std::string Text() const;

 private:
  std::unique_ptr<Shared::SharedDataObserver> _boughtObserver, _limitObserver;
};

// If `limit` is null, hides the label.
void FollowLimit(Bindings& bindings, const OfferLimitModel* limit, const Ref<Engine::Text>& label);

// Counts down the time until the schedule's next change, such as the end of an offer.
struct ScheduleTimerModel : TimerModel {
  ScheduleTimerModel(Shared::IUser& user, const Shared::ScheduleDescription& schedule)
      : Schedule(schedule), _user(user) {}

  const Shared::ScheduleDescription& Schedule;

  void Update() override;

 private:
  Shared::IUser& _user;
};

// A countdown whose remaining time is stored in a counter of the player's state, in milliseconds.
struct TimerCounterModel : TimerModel {
  explicit TimerCounterModel(Shared::ICounterData& data) : Data(data) {}

  Shared::ICounterData& Data;

  void Update() override;
};

// If `timer` is null, hides the view.
void FollowTimer(Bindings& bindings, const TimerModel* timer, const Ref<TimerView>& view);

}  // namespace Zendrik::Game
