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
  // When a coroutine is called, C++ first makes a Call. After the coroutine has run up to its first wait, C++ turns the
  // Call into the AwaitModelTask that the caller gets. If the coroutine has failed by then, the caller gets its error
  // instead.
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
