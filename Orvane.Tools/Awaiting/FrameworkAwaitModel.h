#pragma once

#include "Orvane.Tools/Awaiting/AwaitComponent.h"

namespace Tools {

// Completes with a promise. Disposing it leaves the promise alone.
template <class T = void>
class FrameworkAwaitModel final : public BaseAsyncDisposeModel<T> {
 public:
  explicit FrameworkAwaitModel(Framework::Awaiter<T> awaiter) {
    if (!awaiter.IsCompleted()) {
      _tasks.Start(Follow(std::move(awaiter)));
    } else if constexpr (std::is_void_v<T>) {
      awaiter.GetResult();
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

// A wait for the promise that ends with the component:
//
//   const auto addresses = co_await CreateFromAwaiter(waiter, dns.GetHostAddresses(host));
template <class T>
IDisposeModel<T>& CreateFromAwaiter(AwaitComponent& component, Framework::Awaiter<T> awaiter) {
  return component.Create(std::make_unique<FrameworkAwaitModel<T>>(std::move(awaiter)));
}

}  // namespace Tools
