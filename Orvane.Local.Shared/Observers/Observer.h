#pragma once

#include <functional>
#include <memory>

#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Local.Shared/Observers/InfluencingData.h"

// Live values over a player's state. Nothing is polled: all of this runs inside the store that changes a leaf.
//
//   _affordable = action.Price->Observe(user);
//   _affordable->OnValueChanged.Subscribe(On<&Button::OnAffordable>(this));
//   _affordable->Activate();  // reports the value at once
//
// A handler may deactivate or destroy the observer that calls it.
namespace Zendrik::Shared {

struct Amount;

// Tells when any of some nodes has changed.
class Observer {
 public:
  Observer();
  virtual ~Observer() = default;

  // Once for each leaf at the activation, then for each store. What a handler itself changes of the observed nodes
  // raises nothing more.
  Framework::Event<> OnUpdated;

  // What is added while it is active is watched from the next activation on.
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

// Evaluates something again at every update.
template <class T>
class ValueObserver : public Observer {
 public:
  explicit ValueObserver(std::function<T()> getActualValue) : _getActualValue(std::move(getActualValue)) {}

  // With the old and the new value: when they differ, and at every activation.
  Framework::Event<T, T> OnValueChanged;

  T Value() const { return _value; }
  void Activate() override;
  void Deactivate() override;

 protected:
  void Recompute();
  // Expires when the observer is deactivated or destroyed, for those who go on after they have called handlers.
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

// Whether a requirement is met, or a price can be paid.
class StateObserver : public ValueObserver<bool> {
 public:
  using ValueObserver::ValueObserver;
};

// Evaluates the whole again whenever one of its parts flips.
class CompositeStateObserver final : public StateObserver {
 public:
  using StateObserver::StateObserver;

  void AddChild(std::unique_ptr<StateObserver> child) { _children.push_back({std::move(child), {}}); }
  void Activate() override;
  void Deactivate() override;

 private:
  void OnChildChanged(bool, bool) { Recompute(); }

  struct Part {
    std::unique_ptr<StateObserver> Observer;
    Framework::Subscription Changes;
  };
  std::vector<Part> _children;
};

class LongAmountObserver final : public ValueObserver<std::int64_t> {
 public:
  LongAmountObserver(IUser& user, const Amount& amount);
};

class DoubleAmountObserver final : public ValueObserver<double> {
 public:
  DoubleAmountObserver(IUser& user, const Amount& amount);
};

// The one of the two that suits the amount as it is now.
std::unique_ptr<Observer> ObserveAmount(IUser& user, const Amount& amount);

}  // namespace Zendrik::Shared
