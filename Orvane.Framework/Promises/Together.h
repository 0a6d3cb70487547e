#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "Orvane.Framework/Promises/Cancellation.h"

// Waiting for several operations at once. They have begun already; the failure of one stops none of the others.
namespace Framework {

// Resumes when all of them are over, and then throws the first failure in their order.
template <class T>
Awaiter<> AllOf(std::vector<Awaiter<T>> operations) {
  for (const Awaiter<T>& operation : operations) {
    if (!operation.IsCompleted()) co_await CancellableWait(operation.Waiters());
  }
  for (const Awaiter<T>& operation : operations) operation.GetResult();
}

// The position of the first one that is over, failed or not: its result is read from the operation itself.
template <class T>
Awaiter<std::size_t> FirstOf(const std::vector<Awaiter<T>>& operations) {
  for (std::size_t i = 0; i < operations.size(); ++i) {
    if (operations[i].IsCompleted()) return ToAsync(i);
  }
  const auto first = std::make_shared<Deferred<std::size_t>>();
  for (std::size_t i = 0; i < operations.size(); ++i) {
    operations[i].OnCompleted([first, i] {
      if (!first->IsCompleted()) first->Complete(i);
    });
  }
  return first->GetAwaiter();
}

}  // namespace Framework
