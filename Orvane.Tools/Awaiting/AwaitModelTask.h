#pragma once

#include <utility>

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Tools {

namespace Awaiting {

template <class T>
class TaskPromise;

}  // namespace Awaiting

// The return type of coroutines that must not fail unnoticed. If such a coroutine throws an error, those who wait for
// it never resume. Instead, the error goes to the code that has started or resumed the coroutine, inside an "async
// operation exception".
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
  // What a call of the coroutine returns at first. It turns into an AwaitModelTask when the coroutine waits for the
  // first time, or ends. If the coroutine has thrown an error by then, the caller gets this error at once.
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
