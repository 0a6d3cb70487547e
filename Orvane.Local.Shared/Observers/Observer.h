#pragma once

#include <functional>
#include <memory>

#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Local.Shared/Observers/InfluencingData.h"

// Observers tell when something in a player's state has changed. They are called at once, by the code that changes a
// value:
//
//   _affordable = action.Price->Observe(user);
//   _affordable->OnValueChanged.Subscribe(On<&Button::OnAffordable>(this));
//   _affordable->Activate();  // reports the value at once
//
// A handler may deactivate or destroy the observer that has called it.
namespace Zendrik::Shared {

struct Amount;

class Observer {
 public:
  Observer();
  virtual ~Observer() = default;

  // Raised whenever one of the observed values is set. Activate also raises it, once for each of these values. If a
  // handler changes observed values itself, it isn't called again for these changes.
  Framework::Event<> OnUpdated;

  // If the observer is already active, this has no effect until it is activated again.
  Observer& AddDependedData(IUser& user, const IDependentData& dependentData);
  Observer& AddDependedData(Framework::Replication::IData& data);

  virtual void Activate();
  virtual void Deactivate();

 private:
  InfluencingData _observed;
  Framework::Replication::DataObserver _changes{_observed};
  Framework::Subscription _raising, _completing;
  bool _active = false;
};

// Watches a value that is worked out from the player's state, such as whether a price can be paid.
template <class T>
class ValueObserver : public Observer {
 public:
  explicit ValueObserver(std::function<T()> getActualValue) : _getActualValue(std::move(getActualValue)) {}

  // Raised with the old and the new value when the value has changed, and at every activation.
  Framework::Event<T, T> OnValueChanged;

  T Value() const { return _value; }
  void Activate() override;
  void Deactivate() override;

 protected:
  void Recompute();
  // Returns a pointer that expires as soon as this observer is deactivated or destroyed. Handlers may do either. So
  // after calling handlers, check the pointer before using the observer again.
  std::weak_ptr<void> Activation();

 private:
  void SetValue(T value);

  std::function<T()> _getActualValue;
  T _value{};
  Framework::Subscription _updates;
  std::shared_ptr<void> _activation;
};
extern template class ValueObserver<bool>;
extern template class ValueObserver<std::int64_t>;
extern template class ValueObserver<double>;

// Tells when a requirement begins or ceases to be met, or when the player becomes able or unable to pay a price.
class StateObserver : public ValueObserver<bool> {
 public:
  using ValueObserver::ValueObserver;
};

// Watches a requirement or price that consists of several others.
class CompositeStateObserver final : public StateObserver {
 public:
  using StateObserver::StateObserver;

  void AddChild(std::unique_ptr<StateObserver> child) { _parts.push_back({std::move(child), {}}); }
  void Activate() override;
  void Deactivate() override;

 private:
  void OnChildChanged(bool, bool) { Recompute(); }

  struct Part {
    std::unique_ptr<StateObserver> Observer;
    Framework::Subscription Subscription;
  };
  std::vector<Part> _parts;
};

class LongAmountObserver final : public ValueObserver<std::int64_t> {
 public:
  LongAmountObserver(IUser& user, const Amount& amount);
};

class DoubleAmountObserver final : public ValueObserver<double> {
 public:
  DoubleAmountObserver(IUser& user, const Amount& amount);
};

// Returns a LongAmountObserver or a DoubleAmountObserver.
std::unique_ptr<Observer> ObserveAmount(IUser& user, const Amount& amount);

}  // namespace Zendrik::Shared
