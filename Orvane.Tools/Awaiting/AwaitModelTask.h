#pragma once

#include <utility>

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Tools {

namespace Awaiting {

template <class T>
class TaskPromise;

}  // namespace Awaiting

// An Awaiter whose coroutine fails loudly: whoever waits for it never resumes, and an "async operation exception" with
// the error inside leaves the call that made the body go on, be that the call of the coroutine itself or the one that
// completed what it waited for.
template <class T = void>
class [[nodiscard]] AwaitModelTask : public Framework::Awaiter<T> {
 public:
  using promise_type = Awaiting::TaskPromise<T>;
  using Framework::Awaiter<T>::Awaiter;
};

namespace Awaiting {

template <class T>
class TaskPromise : public Framework::Promises::CoroutinePromise<T> {
 public:
  // What the call returns is made from this once the body has run up to its first wait.
  struct Call {
    Framework::Promises::StateRef<T> State;

    operator AwaitModelTask<T>() {
      if (State->Exception()) Framework::Promises::ThrowOperationError(State->Exception());
      State->ThrowsWhenFinished = true;
      return AwaitModelTask<T>(std::move(State));
    }
  };

  Call get_return_object() { return {this->_state}; }
};

}  // namespace Awaiting
}  // namespace Tools
