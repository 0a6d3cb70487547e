#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "Orvane.Framework/Promises/Cancellation.h"

// Waits for several operations that have been started before. If one of them fails, the others go on.
namespace Framework {

// If any operations have failed, throws the error of the first of these in the list.
template <class T>
Awaiter<> AllOf(std::vector<Awaiter<T>> operations) {
  for (const Awaiter<T>& operation : operations) {
    // This doesn't throw the error of an operation that has failed, so the loop goes on until all of them are over.
    if (!operation.IsCompleted()) co_await CancellableWait(operation.Waiters());
  }
  for (const Awaiter<T>& operation : operations) operation.GetResult();  // throws its error if it has failed
}

// Returns the index of the first operation that is over, even if it has failed.
template <class T>
Awaiter<std::size_t> FirstOf(const std::vector<Awaiter<T>>& operations) {
  for (std::size_t i = 0; i < operations.size(); ++i) {
    if (operations[i].IsCompleted()) return ToAsync(i);
  }

  const auto first = std::make_shared<Deferred<std::size_t>>();  // exists until every operation is over
  for (std::size_t i = 0; i < operations.size(); ++i) {
    operations[i].OnCompleted([first, i] {
      if (!first->IsCompleted()) first->Complete(i);
    });
  }
  return first->GetAwaiter();
}

}  // namespace Framework
