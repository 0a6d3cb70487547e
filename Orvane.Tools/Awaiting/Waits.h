#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "Orvane.Tools/Awaiting/AwaitComponent.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/Trigger.h"

// Waits for properties and triggers:
//
//   co_await WaitForTrue(_waiter, model.IsReady);   // _waiter is an AwaitComponent
//
// The functions whose names begin with Create don't wait. They return a model (AwaitModel.h), which can be combined
// with others, to wait for all of them or for the first one.
namespace Tools {

// Completes as soon as the value of a property meets a condition. That may be at once.
template <class T>
class FieldAwaitModel final : public BaseAsyncDisposeModel<> {
 public:
  FieldAwaitModel(const Property<T>& property, std::function<bool(const T&)> condition)
      : _condition(std::move(condition)) {
    if (_condition(property.Value())) {
      CallComplete();
    } else {
      _changed = property.Changed.Listen(Framework::On<&FieldAwaitModel::OnChanged>(this));
    }
  }

  void Dispose() override {
    _changed = {};
    BaseAsyncDisposeModel<>::Dispose();
  }

 private:
  void OnChanged(const T&, const T& value) {
    if (!_condition(value)) return;
    _changed = {};
    CallComplete();
  }

  std::function<bool(const T&)> _condition;
  Framework::Subscription _changed;
};

// Completes when a trigger is called with a value that meets a condition. Calls before the wait don't count.
template <class T = void>
class TriggerAwaitModel final : public BaseAsyncDisposeModel<T> {
 public:
  TriggerAwaitModel(const Trigger1<T>& trigger, std::function<bool(const T&)> condition)
      : _condition(std::move(condition)),
        _called(trigger.OnCall.Listen(Framework::On<&TriggerAwaitModel::OnCall>(this))) {}

  void Dispose() override {
    _called = {};
    BaseAsyncDisposeModel<T>::Dispose();
  }

 private:
  void OnCall(const T& value) {
    if (!_condition(value)) return;
    _called = {};
    this->CallComplete(value);
  }

  std::function<bool(const T&)> _condition;
  Framework::Subscription _called;
};

template <>
class TriggerAwaitModel<void> final : public BaseAsyncDisposeModel<> {
 public:
  explicit TriggerAwaitModel(const Trigger& trigger);
  void Dispose() override;

 private:
  void OnCall();

  Framework::Subscription _called;
};

template <class T>
std::unique_ptr<IDisposeModel<>> CreateAwaitModel(const Property<T>& property, std::type_identity_t<T> value) {
  return std::make_unique<FieldAwaitModel<T>>(
      property, [value = std::move(value)](const T& current) { return AreEqual(current, value); });
}
template <class T>
std::unique_ptr<IDisposeModel<>> CreateNotAwaitModel(const Property<T>& property, std::type_identity_t<T> value) {
  return std::make_unique<FieldAwaitModel<T>>(
      property, [value = std::move(value)](const T& current) { return !AreEqual(current, value); });
}
std::unique_ptr<IDisposeModel<>> CreateAwaitModel(const Trigger& trigger);
template <class T>
std::unique_ptr<IDisposeModel<T>> CreateAwaitModel(const Trigger1<T>& trigger) {
  return std::make_unique<TriggerAwaitModel<T>>(trigger, [](const T&) { return true; });
}
template <class T>
std::unique_ptr<IDisposeModel<T>> CreateAwaitModel(const Trigger1<T>& trigger, std::type_identity_t<T> value) {
  return std::make_unique<TriggerAwaitModel<T>>(
      trigger, [value = std::move(value)](const T& called) { return AreEqual(called, value); });
}
template <class T, std::predicate<const T&> Condition>
std::unique_ptr<IDisposeModel<T>> CreateAwaitModel(const Trigger1<T>& trigger, Condition condition) {
  return std::make_unique<TriggerAwaitModel<T>>(trigger, std::move(condition));
}

template <class T>
IDisposeModel<>& WaitForValue(AwaitComponent& component, const Property<T>& property, std::type_identity_t<T> value) {
  return component.Create(CreateAwaitModel(property, std::move(value)));
}
template <class T>
IDisposeModel<>& WaitForNotValue(AwaitComponent& component, const Property<T>& property,
                                 std::type_identity_t<T> value) {
  return component.Create(CreateNotAwaitModel(property, std::move(value)));
}
// Waits until a property has another value than T().
template <class T>
IDisposeModel<>& WaitForNotNull(AwaitComponent& component, const Property<T>& property) {
  return WaitForNotValue(component, property, T());
}
IDisposeModel<>& WaitForTrue(AwaitComponent& component, const Property<bool>& property);
IDisposeModel<>& WaitForFalse(AwaitComponent& component, const Property<bool>& property);
IDisposeModel<>& WaitForTrigger(AwaitComponent& component, const Trigger& trigger);

}  // namespace Tools
