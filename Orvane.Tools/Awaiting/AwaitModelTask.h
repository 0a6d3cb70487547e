#pragma once

#include <utility>

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Tools {

namespace Awaiting {

template <class T>
class TaskPromise;

}  // namespace Awaiting

// A coroutine that returns this instead of an Awaiter can't fail unnoticed. If its body throws an error, those who wait
// for it never resume. Instead, an "async operation exception" with the error inside is thrown by the call that ran the
// body: the call of the coroutine itself, or the one that completed what the coroutine waited for.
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
  // What a call of the coroutine returns at first. The compiler makes it before the body runs, but turns it into an
  // AwaitModelTask only afterwards, when the body has reached its first wait or its end. So an error of the body can
  // still be thrown there.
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
