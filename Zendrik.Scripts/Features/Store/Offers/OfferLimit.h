#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/ValueViews/TimerModel.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace Zendrik::Shared {
struct Amount;
class SharedDataObserver;
}  // namespace Zendrik::Shared

// What runs out about an offer: its purchases, and its time.
namespace Zendrik::Game {

class OfferLimitModel {
 public:
  // Null unless the offer's requirement compares its purchases with an amount, which is the limit.
  static std::unique_ptr<OfferLimitModel> TryCreate(Shared::IUser& user, const Shared::OfferDescription& offer);

  OfferLimitModel(Shared::PurchasingOfferData& offer, const Shared::Amount& limit, Shared::IUser& user);
  ~OfferLimitModel();

  Property<std::int64_t> BoughtField, LimitField;

  // "Left: 2/3"
  std::string Text() const;

 private:
  std::unique_ptr<Shared::SharedDataObserver> _boughtObserver, _limitObserver;
};

// Keeps the label at the limit's text. Without a limit, it is switched off.
void FollowLimit(Bindings& bindings, const OfferLimitModel* limit, const Ref<Engine::Text>& label);

// Until the schedule's next change.
struct ScheduleTimerModel : TimerModel {
  ScheduleTimerModel(Shared::IUser& user, const Shared::ScheduleDescription& schedule)
      : Schedule(schedule), _user(user) {}

  const Shared::ScheduleDescription& Schedule;

  void Update() override;

 private:
  Shared::IUser& _user;
};

// Of a counter that holds milliseconds.
struct TimerCounterModel : TimerModel {
  explicit TimerCounterModel(Shared::ICounterData& data) : Data(data) {}

  Shared::ICounterData& Data;

  void Update() override;
};

// Without a timer, the view is switched off.
void FollowTimer(Bindings& bindings, const TimerModel* timer, const Ref<TimerView>& view);

}  // namespace Zendrik::Game
