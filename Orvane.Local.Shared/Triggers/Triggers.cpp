#include "Orvane.Local.Shared/Triggers/Triggers.h"

#include <algorithm>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Descriptions/Arithmetic.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

namespace {

using Framework::On;

struct NeverTriggerData final : TriggerData {
  using TriggerData::TriggerData;

  bool Check() override { return false; }
};

struct InstantTriggerData final : TriggerData {
  using TriggerData::TriggerData;

  void Attach() override { CallFire(); }
  bool Check() override { return true; }
};

class HaveAmountTriggerData final : public TriggerData {
 public:
  HaveAmountTriggerData(IUser& user, const HaveAmountTrigger& trigger)
      : TriggerData(user, trigger), _surplus(trigger.AmountToCheck - trigger.AmountToMatch) {}

  void Attach() override {
    if (!_observer) {
      _observer = ObserveAmount(User, *_surplus);  // how much more there is than needed
      _observer->OnUpdated.Subscribe(On<&HaveAmountTriggerData::FireIfMet>(this));
    }
    _observer->Activate();  // already calls FireIfMet, although nothing has changed
  }
  void Detach() override {
    if (_observer) _observer->Deactivate();
  }
  bool Check() override {
    return _surplus->IsDouble(User) ? _surplus->GetDouble(User) >= 0 : _surplus->GetLong(User) >= 0;
  }

 private:
  AmountPointer _surplus;  // by how much AmountToCheck exceeds AmountToMatch
  std::unique_ptr<Observer> _observer;
};

// Leaf holds the count in the player's state: LongData for whole numbers, and DoubleData for those with a fraction.
template <class Leaf>
class CountingTriggerData final : public IncreaseAmountTriggerData {
  using Number = typename Leaf::T;

 public:
  // `bounds` are the lowest and the highest count that can be stored. If the count can have a fraction, there are none.
  template <class... Bounds>
  CountingTriggerData(IUser& user, const IncreaseAmountTrigger& trigger, Number highestCount, Bounds... bounds)
      : IncreaseAmountTriggerData(user, trigger), _amount(*this, "amount", bounds...), _highestCount(highestCount) {}

  void Attach() override {
    _lastValue = Evaluate(*Trigger.AmountToCheck);  // only increases from now on count
    if (!_observer) {
      _observer = ObserveAmount(User, *Trigger.AmountToCheck);
      _observer->OnUpdated.Subscribe(On<&CountingTriggerData::OnCounterChanged>(this));
    }
    _observer->Activate();
  }
  void Detach() override {
    if (_observer) _observer->Deactivate();
  }
  void Reset() override { _amount.SetValue(0); }
  bool Check() override { return _amount.Value() >= Evaluate(*Trigger.AmountToMatch); }
  // A fraction is cut off.
  std::int64_t GetLongAmount() const override {
    if constexpr (std::is_integral_v<Number>) {
      return _amount.Value();
    } else {
      return Framework::ToInteger(_amount.Value());
    }
  }

 private:
  Number Evaluate(const Amount& amount) const {
    if constexpr (std::is_integral_v<Number>) {
      return amount.GetLong(User);
    } else {
      return amount.GetDouble(User);
    }
  }
  void OnCounterChanged() {
    KeepRemoved keep;  // FireIfMet may remove this trigger from the state, but the last line still needs it
    const Number value = Evaluate(*Trigger.AmountToCheck);
    if (value > _lastValue) {
      const Number counted = _amount.Value() + (value - _lastValue);
      _amount.SetValue(std::min(Clamp(counted, Number{0}, Evaluate(*Trigger.AmountToMatch)), _highestCount));
      FireIfMet();
    }
    _lastValue = value;
  }

  Leaf _amount;  // what has been counted so far
  const Number _highestCount;
  Number _lastValue = 0;  // of the observed amount
  std::unique_ptr<Observer> _observer;
};

class TimeTriggerData final : public TriggerData {
 public:
  TimeTriggerData(IUser& user, const TimeTrigger& trigger) : TriggerData(user, trigger), _duration(trigger.Time) {
    _observer.AddDependedData(user.Time()).OnUpdated.Subscribe(On<&TimeTriggerData::FireIfMet>(this));
  }

  void Attach() override { _observer.Activate(); }
  void Detach() override { _observer.Deactivate(); }
  void Reset() override { _started.SetValue(User.Time().Now()); }
  bool Check() override { return User.Time().Now() >= _started.Value() + _duration; }

 private:
  LongData _started{*this, "started", 0, MaxLong};
  std::int64_t _duration;
  Observer _observer;
};

class CompositeTriggerData final : public TriggerData {
 public:
  enum class Needs { All, Any };

  // `needs` says whether all of the triggers have to be met, or any of them.
  CompositeTriggerData(IUser& user, const CompositeTrigger& trigger, Needs needs)
      : TriggerData(user, trigger), _needs(needs), _children(trigger.Triggers.size()) {
    for (std::size_t i = 0; i < _children.size(); ++i) {
      Part& child = _children[i];
      child.Key = "trigger_" + std::to_string(i);
      child.Data = trigger.Triggers[i]->Build(user);
      Add(child.Key.c_str(), *child.Data);  // so that what it counts is stored with the player's state
    }
  }

  void Attach() override {
    for (Part& child : _children) {
      // If the condition of a trigger is met already, Attach fires it. The others aren't all attached yet, so the
      // handler is subscribed later, and FireIfMet below checks all triggers together.
      child.Fired = {};  // drops the handler of an earlier Attach
      child.Data->Attach();
      child.Fired = child.Data->Fire.Listen(On<&CompositeTriggerData::OnChildFired>(this));
    }
    FireIfMet();
  }
  void Detach() override {
    for (Part& child : _children) {
      child.Fired = {};
      child.Data->Detach();
    }
  }
  void Reset() override {
    for (Part& child : _children) child.Data->Reset();
  }
  bool Check() override {
    const auto isMet = [](const Part& child) { return child.Data->Check(); };
    return _needs == Needs::All ? std::ranges::all_of(_children, isMet) : std::ranges::any_of(_children, isMet);
  }
  void ForEachChild(FunctionRef<void(const TriggerData&)> visit) const override {
    for (const Part& child : _children) visit(*child.Data);
  }

 private:
  void OnChildFired(IUser&, const TriggerDescription&) { FireIfMet(); }

  // The player's state refers to `Key`, so the key must exist as long as the trigger.
  struct Part {
    std::string Key;
    std::unique_ptr<TriggerData> Data;
    Framework::Subscription Fired;
  };
  Needs _needs;
  std::vector<Part> _children;
};

}  // namespace

const TriggerPointer& TriggerDescription::Never() {
  static const TriggerPointer never = NeverTrigger::Instance();
  return never;
}

const TriggerPointer& TriggerDescription::Instant() {
  static const TriggerPointer instant = InstantTrigger::Instance();
  return instant;
}

std::unique_ptr<TriggerData> NeverTrigger::Build(IUser& user) const {
  return std::make_unique<NeverTriggerData>(user, *this);
}

std::unique_ptr<TriggerData> InstantTrigger::Build(IUser& user) const {
  return std::make_unique<InstantTriggerData>(user, *this);
}

void AmountTrigger::DeclareFields(Fields<AmountTrigger> fields) {
  fields("amount_to_check", &AmountTrigger::AmountToCheck);
  fields("amount_to_match", &AmountTrigger::AmountToMatch);
}

std::unique_ptr<TriggerData> HaveAmountTrigger::Build(IUser& user) const {
  return std::make_unique<HaveAmountTriggerData>(user, *this);
}

std::unique_ptr<TriggerData> IncreaseAmountTrigger::Build(IUser& user) const {
  if (AmountToMatch->IsDouble(user)) {
    return std::make_unique<CountingTriggerData<DoubleData>>(user, *this, std::numeric_limits<double>::max());
  }

  // The count stops at the target, even if that rises later. The limit is at least 1, because a number that can only be
  // 0 can't be stored in the player's state.
  const std::int64_t highestCount = std::max<std::int64_t>(AmountToMatch->GetLong(user), 1);
  return std::make_unique<CountingTriggerData<LongData>>(user, *this, highestCount, 0, highestCount);
}

std::unique_ptr<TriggerData> TimeTrigger::Build(IUser& user) const {
  return std::make_unique<TimeTriggerData>(user, *this);
}

void TimeTrigger::DeclareFields(Fields<TimeTrigger> fields) {
  fields("time", &TimeTrigger::Time, 0);
}

void CompositeTrigger::DeclareFields(Fields<CompositeTrigger> fields) {
  fields("triggers", &CompositeTrigger::Triggers);
}

std::unique_ptr<TriggerData> AndTrigger::Build(IUser& user) const {
  return std::make_unique<CompositeTriggerData>(user, *this, CompositeTriggerData::Needs::All);
}

std::unique_ptr<TriggerData> OrTrigger::Build(IUser& user) const {
  return std::make_unique<CompositeTriggerData>(user, *this, CompositeTriggerData::Needs::Any);
}

}  // namespace Zendrik::Shared
