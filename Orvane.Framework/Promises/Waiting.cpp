#include "Orvane.Framework/Promises/Waiting.h"

#include <utility>

namespace Framework::Promises {

void WaiterList::Move(Ends& from, Ends& to) {
  to._previous = to._next = &to;
  if (from._next == &from) return;
  to._next = std::exchange(from._next, &from);
  to._previous = std::exchange(from._previous, &from);
  to._next->_previous = &to;
  to._previous->_next = &to;
}

void WaiterList::Add(Waiter& waiter) {
  if (_isAbandoned) {
    waiter.OnAbandoned();
    return;
  }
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
  taken._next = taken._previous = nullptr;
}

void WaiterList::Complete() {
  if (IsEmpty()) return;
  Ends taken;
  Move(_ends, taken);
  std::exception_ptr error;
  while (taken._next != &taken) {
    Waiter& waiter = *taken._next;
    waiter.Unlink();
    try {
      waiter.OnCompleted();
    } catch (...) {
      if (error) {
        ReportForgotten(std::current_exception());
      } else {
        error = std::current_exception();
      }
    }
  }
  taken._next = taken._previous = nullptr;
  if (error) std::rethrow_exception(error);
}

void WaiterList::Abandon() {
  _isAbandoned = true;
  if (IsEmpty()) return;
  Ends taken;
  Move(_ends, taken);
  while (taken._next != &taken) {
    Waiter& waiter = *taken._next;
    waiter.Unlink();
    waiter.OnAbandoned();
  }
  taken._next = taken._previous = nullptr;
}

void Coroutine::Resume() {
  Result* finished = nullptr;
  _finished = &finished;
  std::exchange(_handle, nullptr).resume();
  if (finished) finished->Finish();
}

void Coroutine::End() {
  if (_handle) {
    std::exchange(_handle, nullptr).destroy();
  } else {
    _hasToEnd = true;
  }
}

}  // namespace Framework::Promises
