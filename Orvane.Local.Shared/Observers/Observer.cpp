#include "Orvane.Local.Shared/Observers/Observer.h"

#include "Orvane.Local.Shared/Amounts/Amount.h"

namespace Zendrik::Shared {

using Framework::On;

Observer::Observer() {
  using Framework::Replication::DataObserver;
  // When an observed value changes, _changes calls these two handlers in this order. The first one raises OnUpdated.
  // Until the second one has been called, _changes reports no further changes. So a handler of OnUpdated can change
  // observed values without being called again for that.
  //
  // A handler of OnUpdated may also destroy this observer. The second handler then isn't called. If one handler did
  // both, it would go on in an object that no longer exists.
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
  if (_active) return;
  _active = true;  // before the activation, because that already calls handlers
  _changes.Activate();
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

// The current value is reported at once, even if the observer is active already.
template <class T>
void ValueObserver<T>::Activate() {
  const std::weak_ptr<void> activation = Activation();  // expires when this observer is deactivated or destroyed
  Observer::Activate();
  if (activation.expired()) return;  // somebody else's handler of OnUpdated has done that

  // Recompute is subscribed only after Observer::Activate, which would otherwise call it once for each observed value.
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
  // NaN isn't equal to itself, but if the value was NaN and still is, it hasn't changed.
  const bool areBothNan = value != value && _value != _value;
  const bool isSame = value == _value || areBothNan;
  if (!isSame) SetValue(value);
}

template <class T>
void ValueObserver<T>::SetValue(T value) {
  const T oldValue = _value;
  _value = value;
  OnValueChanged.Raise(oldValue, value);
}

template class ValueObserver<bool>;
template class ValueObserver<std::int64_t>;
template class ValueObserver<double>;

// Handlers may deactivate or destroy this observer. `activation` has then expired, and nothing more may be done.
void CompositeStateObserver::Activate() {
  const std::weak_ptr<void> activation = Activation();
  StateObserver::Activate();  // checks the requirement itself; the parts only tell when to check it again
  if (activation.expired()) return;

  for (Part& part : _parts) {
    // OnChildChanged is subscribed last, because each part reports its value when it is activated.
    part.Subscription = {};
    part.Observer->Activate();
    if (activation.expired()) return;
    part.Subscription = part.Observer->OnValueChanged.Listen(On<&CompositeStateObserver::OnChildChanged>(this));
  }
}

void CompositeStateObserver::Deactivate() {
  StateObserver::Deactivate();
  for (Part& part : _parts) {
    part.Observer->Deactivate();
    part.Subscription = {};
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
