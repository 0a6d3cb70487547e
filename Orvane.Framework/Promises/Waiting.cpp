#include "Orvane.Framework/Promises/Waiting.h"

#include <utility>

namespace Framework::Promises {

// The waiters of a list are linked in a ring. `from` and `to` are links in the rings of two lists: they lie between the
// last waiter and the first. `to` must have no waiters yet.
void WaiterList::Move(Ends& from, Ends& to) {
  to._next = to._previous = &to;
  const bool isEmpty = from._next == &from;
  if (isEmpty) return;

  // `to` takes the place of `from` between the last and the first waiter.
  to._next = from._next;
  to._previous = from._previous;
  to._next->_previous = &to;
  to._previous->_next = &to;
  from._next = from._previous = &from;
}

void WaiterList::Add(Waiter& waiter) {
  if (_isAbandoned) {
    waiter.OnAbandoned();
    return;
  }
  // The waiters are linked in a ring, in which _ends lies between the last one and the first.
  waiter._previous = _ends._previous;
  waiter._next = &_ends;
  _ends._previous->_next = &waiter;
  _ends._previous = &waiter;
}

void WaiterList::Swap(WaiterList& other) {
  Ends taken;
  Move(_ends, taken);
  Move(other._ends, _ends);
  Move(taken, other._ends);
}

// `tell` may destroy this list or some of the waiters. So all waiters are first moved to `taken`, which belongs to this
// call, and each is removed from there before `tell` is called.
template <class Tell>
void WaiterList::TakeEach(Tell tell) {
  Ends taken;
  Move(_ends, taken);
  while (taken._next != &taken) {
    Waiter& waiter = *taken._next;
    waiter.Unlink();
    tell(waiter);
  }
}

// If one of the waiters throws an error, the others still get their turn before the caller gets the error.
void WaiterList::Complete() {
  if (IsEmpty()) return;
  std::exception_ptr firstError;
  TakeEach([&firstError](Waiter& waiter) {
    try {
      waiter.OnCompleted();
    } catch (...) {
      if (firstError) {
        ReportForgotten(std::current_exception());  // the caller can get only one error
      } else {
        firstError = std::current_exception();
      }
    }
  });
  if (firstError) std::rethrow_exception(firstError);
}

// What the waiters wait for will never happen.
void WaiterList::Abandon() {
  _isAbandoned = true;
  if (!IsEmpty()) TakeEach([](Waiter& waiter) { waiter.OnAbandoned(); });
}

void Coroutine::Resume() {
  // If the coroutine ends in resume(), this object is destroyed with it. So the coroutine leaves its result in a local
  // variable, to which _finished points.
  Result* finished = nullptr;
  _finished = &finished;
  std::exchange(_handle, nullptr).resume();  // while the coroutine runs, _handle is null
  // Finish resumes those who wait for the result. If one of them throws an error, the caller of this function gets it.
  // Within resume(), it would be lost: in C++, no error may leave a coroutine that has reached its end.
  if (finished) finished->Finish();
}

void Coroutine::End() {
  const bool isWaiting = _handle != nullptr;
  if (isWaiting) {
    std::exchange(_handle, nullptr).destroy();
  } else {
    _hasToEnd = true;  // it ends when it waits again
  }
}

}  // namespace Framework::Promises
