#pragma once

#include <initializer_list>
#include <memory>
#include <vector>

#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Tools/Awaiting/Waits.h"

// Waits for several properties and triggers, either for all of them or for the first one:
//
//   co_await WaitTriggerOrValue(_waiter, dialog.Closed, peer.IsConnected, true);   // closed, or connected
//
// A wait for all values doesn't need them at the same time. It is enough that each property has had its value once
// since the wait began.
namespace Tools {

// Completes as soon as one of the models is completed. Without any models, it never completes.
class OrAwaitModel final : public BaseAsyncDisposeModel<> {
 public:
  explicit OrAwaitModel(std::vector<std::unique_ptr<IDisposeModel<>>> models);
  // Disposes only this model, and not the models that it waits for.
  void Dispose() override;

 private:
  void OnCompleted();

  std::vector<std::unique_ptr<IDisposeModel<>>> _models;
  std::vector<Framework::Subscription> _subscriptions;
};

// Completes with the result of the model that is completed first: Left for `first`, Right for `second`.
template <class T1, class T2>
class OrAwaitModel2 final : public BaseAsyncDisposeModel<Framework::IEither<T1, T2>> {
 public:
  OrAwaitModel2(std::unique_ptr<IDisposeModel<T1>> first, std::unique_ptr<IDisposeModel<T2>> second)
      : _first(std::move(first)), _second(std::move(second)) {
    if (_first->IsCompleted()) {
      OnFirst(*_first->GetResult());
    } else if (_second->IsCompleted()) {
      OnSecond(*_second->GetResult());
    } else {
      _firstCompleted = _first->Completed.Listen(Framework::On<&OrAwaitModel2::OnFirst>(this));
      _secondCompleted = _second->Completed.Listen(Framework::On<&OrAwaitModel2::OnSecond>(this));
    }
  }

  void Dispose() override {
    Leave();
    BaseAsyncDisposeModel<Framework::IEither<T1, T2>>::Dispose();
  }

 private:
  void OnFirst(const T1& result) {
    Leave();
    this->CallComplete(Framework::Left(result));
  }
  void OnSecond(const T2& result) {
    Leave();
    this->CallComplete(Framework::Right(result));
  }
  // Neither of the two models can complete this one any more.
  void Leave() {
    _firstCompleted = {};
    _secondCompleted = {};
  }

  std::unique_ptr<IDisposeModel<T1>> _first;
  std::unique_ptr<IDisposeModel<T2>> _second;
  Framework::Subscription _firstCompleted;
  Framework::Subscription _secondCompleted;
};

// What WaitAllValues and WaitAnyValues wait for: that this property has this value.
template <class T>
struct PropertyAndValue {
  const Property<T>& Of;
  T Value;
};

namespace Awaiting {

using Models = std::vector<std::unique_ptr<IDisposeModel<>>>;

Models ModelsOf(std::unique_ptr<IDisposeModel<>> first, std::unique_ptr<IDisposeModel<>> second);
template <class T>
Models ModelsOf(std::initializer_list<PropertyAndValue<T>> values) {
  Models models;
  for (const auto& [property, value] : values) models.push_back(CreateAwaitModel(property, value));
  return models;
}

IDisposeModel<>& WaitAll(AwaitComponent& component, Models models);
IDisposeModel<>& WaitAny(AwaitComponent& component, Models models);

}  // namespace Awaiting

template <class T>
IDisposeModel<>& WaitTriggerAndValue(AwaitComponent& component, const Trigger& trigger, const Property<T>& property,
                                     std::type_identity_t<T> value) {
  return Awaiting::WaitAll(component,
                           Awaiting::ModelsOf(CreateAwaitModel(trigger), CreateAwaitModel(property, std::move(value))));
}
template <class T>
IDisposeModel<>& WaitTriggerOrValue(AwaitComponent& component, const Trigger& trigger, const Property<T>& property,
                                    std::type_identity_t<T> value) {
  return Awaiting::WaitAny(component,
                           Awaiting::ModelsOf(CreateAwaitModel(trigger), CreateAwaitModel(property, std::move(value))));
}
template <class T1, class T2>
IDisposeModel<>& WaitValueOrValue(AwaitComponent& component, const Property<T1>& first,
                                  std::type_identity_t<T1> firstValue, const Property<T2>& second,
                                  std::type_identity_t<T2> secondValue) {
  return Awaiting::WaitAny(component, Awaiting::ModelsOf(CreateAwaitModel(first, std::move(firstValue)),
                                                         CreateAwaitModel(second, std::move(secondValue))));
}
template <class T>
IDisposeModel<>& WaitAllValues(AwaitComponent& component, std::initializer_list<PropertyAndValue<T>> values) {
  return Awaiting::WaitAll(component, Awaiting::ModelsOf(values));
}
template <class T>
IDisposeModel<>& WaitAnyValues(AwaitComponent& component, std::initializer_list<PropertyAndValue<T>> values) {
  return Awaiting::WaitAny(component, Awaiting::ModelsOf(values));
}
IDisposeModel<>& WaitAllTriggers(AwaitComponent& component, std::initializer_list<const Trigger*> triggers);
IDisposeModel<>& WaitAnyTriggers(AwaitComponent& component, std::initializer_list<const Trigger*> triggers);

// The result is the value with which a trigger was called: Left for the first trigger, Right for the second.
template <class T1, class T2>
IDisposeModel<Framework::IEither<T1, T2>>& WaitAnyTriggers(AwaitComponent& component, const Trigger1<T1>& first,
                                                           const Trigger1<T2>& second) {
  return component.Create(std::make_unique<OrAwaitModel2<T1, T2>>(CreateAwaitModel(first), CreateAwaitModel(second)));
}
// A filter is either the value that is waited for, or a function that says whether a value passes.
template <class T1, class T2, class Filter1, class Filter2>
IDisposeModel<Framework::IEither<T1, T2>>& WaitAnyTriggers(AwaitComponent& component, const Trigger1<T1>& first,
                                                           const Trigger1<T2>& second, Filter1 firstFilter,
                                                           Filter2 secondFilter) {
  return component.Create(std::make_unique<OrAwaitModel2<T1, T2>>(CreateAwaitModel(first, std::move(firstFilter)),
                                                                  CreateAwaitModel(second, std::move(secondFilter))));
}

}  // namespace Tools
