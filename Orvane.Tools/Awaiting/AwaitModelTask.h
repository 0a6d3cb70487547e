#pragma once

#include <utility>

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Tools {

namespace Awaiting {

template <class T>
class TaskPromise;

}  // namespace Awaiting

// The return type of coroutines that must not fail unnoticed. If the body of such a coroutine throws an error, those
// who wait for the coroutine never resume. Instead, an "async operation exception" with the error inside is thrown by
// the call that ran the body: the call of the coroutine itself, or the one that completed what the coroutine waited
// for.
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
  // The compiler creates this object before the coroutine's body runs. It turns the object into an AwaitModelTask only
  // when the body has reached its first wait or its end. So an error of the body can still be thrown to the caller at
  // that moment.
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
