#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Tools {

namespace Awaiting {

template <class T>
class TaskPromise;

}  // namespace Awaiting

// The return type of coroutines that must not fail unnoticed. If such a coroutine throws an error after a wait, those
// who wait for it never resume. Instead, the error goes to the code that has resumed the coroutine, inside an "async
// operation exception". If it fails before its first wait, whoever reads the result gets the error, as with any
// Awaiter.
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
  AwaitModelTask<T> get_return_object() { return AwaitModelTask<T>(this->_state); }

  // Before the first wait, no error may leave the coroutine: compilers differ in what they then destroy.
  void unhandled_exception() {
    Framework::Promises::CoroutinePromise<T>::unhandled_exception();
    this->_state->ThrowsWhenFinished = this->WasResumed();
  }
};

}  // namespace Awaiting
}  // namespace Tools
