#include "Orvane.Local.Shared/Observers/Observer.h"

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

using Framework::On;

Observer::Observer() {
  using Framework::Replication::DataObserver;
  // Two handlers, so that the second is not called when the first has destroyed this object.
  _raising = _changes.Changed.Listen(
      {this, [](void* self, DataObserver&) { static_cast<Observer*>(self)->OnUpdated.Raise(); }});
  _completing = _changes.Changed.Listen({this, [](void*, DataObserver& changes) { changes.CompleteChanges(); }});
}

Observer& Observer::AddDependedData(IUser& user, const IDependentData& dependentData) {
  dependentData.CollectInfluences(user, _observed.Items);
  return *this;
}

Observer& Observer::AddDependedData(Framework::Replication::IData& data) {
  _observed.Items.push_back(&data);
  return *this;
}

void Observer::Activate() {
  if (!std::exchange(_active, true)) _changes.Activate();
}

void Observer::Deactivate() {
  _active = false;
  _changes.Deactivate();
}

template <class T>
std::weak_ptr<void> ValueObserver<T>::Activation() {
  if (!_activation) _activation = std::make_shared<char>();
  return _activation;
}

template <class T>
void ValueObserver<T>::Activate() {
  const std::weak_ptr<void> activation = Activation();
  Observer::Activate();
  if (activation.expired()) return;
  if (!_updates.IsSubscribed()) _updates = OnUpdated.Listen(On<&ValueObserver::Recompute>(this));
  SetValue(_getActualValue());
}

template <class T>
void ValueObserver<T>::Deactivate() {
  Observer::Deactivate();
  _updates = {};
  _activation = nullptr;
}

template <class T>
void ValueObserver<T>::Recompute() {
  const T value = _getActualValue();
  const bool bothNan = value != value && _value != _value;
  if (value != _value && !bothNan) SetValue(value);
}

template <class T>
void ValueObserver<T>::SetValue(T value) {
  const T old = std::exchange(_value, value);
  OnValueChanged.Raise(old, value);
}

template class ValueObserver<bool>;
template class ValueObserver<std::int64_t>;
template class ValueObserver<double>;

void CompositeStateObserver::Activate() {
  const std::weak_ptr<void> activation = Activation();
  StateObserver::Activate();
  if (activation.expired()) return;
  for (Part& child : _children) {
    child.Changes = {};
    child.Observer->Activate();
    if (activation.expired()) return;
    child.Changes = child.Observer->OnValueChanged.Listen(On<&CompositeStateObserver::OnChildChanged>(this));
  }
}

void CompositeStateObserver::Deactivate() {
  StateObserver::Deactivate();
  for (Part& child : _children) {
    child.Observer->Deactivate();
    child.Changes = {};
  }
}

LongAmountObserver::LongAmountObserver(IUser& user, const Amount& amount)
    : ValueObserver([&] { return amount.GetLong(user); }) {
  AddDependedData(user, amount);
}

DoubleAmountObserver::DoubleAmountObserver(IUser& user, const Amount& amount)
    : ValueObserver([&] { return amount.GetDouble(user); }) {
  AddDependedData(user, amount);
}

std::unique_ptr<Observer> ObserveAmount(IUser& user, const Amount& amount) {
  if (amount.IsDouble(user)) return std::make_unique<DoubleAmountObserver>(user, amount);
  return std::make_unique<LongAmountObserver>(user, amount);
}

}  // namespace Zendrik::Shared
