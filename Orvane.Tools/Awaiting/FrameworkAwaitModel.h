#pragma once

#include "Orvane.Tools/Awaiting/AwaitComponent.h"

namespace Tools {

// Turns an Awaiter into a model, which is an operation that can be cancelled (AwaitModel.h). If the model is disposed,
// the Awaiter's operation goes on all the same.
template <class T = void>
class FrameworkAwaitModel final : public BaseAsyncDisposeModel<T> {
 public:
  explicit FrameworkAwaitModel(Framework::Awaiter<T> awaiter) {
    if (!awaiter.IsCompleted()) {
      _tasks.Start(Follow(std::move(awaiter)));
    } else if constexpr (std::is_void_v<T>) {
      awaiter.GetResult();  // throws the error if the promise has failed
      this->CallComplete();
    } else {
      this->CallComplete(awaiter.GetResult());
    }
  }

 private:
  Framework::Awaiter<> Follow(Framework::Awaiter<T> awaiter) {
    if constexpr (std::is_void_v<T>) {
      co_await std::move(awaiter);
      this->CallComplete();
    } else {
      this->CallComplete(co_await std::move(awaiter));
    }
  }

  Framework::Tasks _tasks;
};

// Waits for an Awaiter, but no longer than the component exists:
//
//   const auto addresses = co_await CreateFromAwaiter(_waiter, dns.GetHostAddresses(host));
template <class T>
IDisposeModel<T>& CreateFromAwaiter(AwaitComponent& component, Framework::Awaiter<T> awaiter) {
  return component.Create(std::make_unique<FrameworkAwaitModel<T>>(std::move(awaiter)));
}

}  // namespace Tools
