#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Tools/Awaiting/AwaitComponent.h"

// Waits of the session's routines, which end with the component that holds them:
//
//   co_await WaitTime(waiter, timers, 1000);
namespace Network {

// Completes at a time of the timers, at once when it has passed.
class TimerAwaiter final : public Tools::BaseAsyncDisposeModel<> {
 public:
  TimerAwaiter(Framework::Timers& timers, std::int64_t endTime);
  ~TimerAwaiter() override;
  void Dispose() override;

 private:
  std::optional<Framework::Timer> _timer;
};

// Completes with the first of its models. Without any, it never does.
class OrAwaitModel final : public Tools::BaseAsyncDisposeModel<> {
 public:
  explicit OrAwaitModel(std::vector<std::unique_ptr<Tools::IDisposeModel<>>> models);
  // Leaves the models alone.
  void Dispose() override;

 private:
  void OnCompleted();

  std::vector<std::unique_ptr<Tools::IDisposeModel<>>> _models;
  std::vector<Framework::Subscription> _subscriptions;
};

// Completes with the result of the first of two models: Left for the first, Right for the second.
template <class T1, class T2>
class OrAwaitModel2 final : public Tools::BaseAsyncDisposeModel<Framework::IEither<T1, T2>> {
 public:
  OrAwaitModel2(std::unique_ptr<Tools::IDisposeModel<T1>> first, std::unique_ptr<Tools::IDisposeModel<T2>> second)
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

  // Leaves the models alone.
  void Dispose() override {
    Leave();
    Tools::BaseAsyncDisposeModel<Framework::IEither<T1, T2>>::Dispose();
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
  void Leave() {
    _firstCompleted = {};
    _secondCompleted = {};
  }

  std::unique_ptr<Tools::IDisposeModel<T1>> _first;
  std::unique_ptr<Tools::IDisposeModel<T2>> _second;
  Framework::Subscription _firstCompleted;
  Framework::Subscription _secondCompleted;
};

// A pause of so many milliseconds.
Tools::IDisposeModel<>& WaitTime(Tools::AwaitComponent& component, Framework::Timers& timers, std::int64_t duration);

}  // namespace Network
