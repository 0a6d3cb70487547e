#pragma once

#include <coroutine>
#include <exception>

#include "Orvane.Framework/Promises/FramePool.h"

// The machinery below the promises of Awaiter.h.
//
// Whatever can be waited for has a WaiterList, and each of those who wait is a Waiter in that list. One of two things
// happens to the list:
// - It completes: what they have waited for has happened. Each waiting coroutine resumes before Complete returns.
// - It is abandoned: what they wait for will never happen. Each waiting coroutine is destroyed, and so are those that
//   wait for it in turn.
//
// A coroutine's Waiter is one of its own local variables, and leaves the list when it is destroyed. So the coroutine
// may also be destroyed first.
namespace Framework {
class Tasks;
}

namespace Framework::Promises {

class WaiterList;

// The error goes to the ForgottenErrorHandler, unless it is a CancelledError.
void ReportForgotten(const std::exception_ptr& exception);

// A waiter is in one list at most.
class Waiter {
 public:
  Waiter() = default;
  Waiter(const Waiter&) = delete;
  Waiter& operator=(const Waiter&) = delete;

  bool IsWaiting() const { return _next != nullptr; }
  void Unlink() {
    if (!_next) return;
    _previous->_next = _next;
    _next->_previous = _previous;
    _previous = _next = nullptr;
  }

 protected:
  ~Waiter() { Unlink(); }

 private:
  friend class WaiterList;

  // The list calls one of these two functions after it has removed the waiter. So they may destroy the waiter.
  virtual void OnCompleted() = 0;
  virtual void OnAbandoned() = 0;

  Waiter* _previous = nullptr;
  Waiter* _next = nullptr;
};

// If the list is destroyed, what the waiters wait for will never happen, so they are ended.
class WaiterList {
 public:
  WaiterList() { _ends._previous = _ends._next = &_ends; }
  ~WaiterList() { Abandon(); }

  bool IsEmpty() const { return _ends._next == &_ends; }
  bool IsAbandoned() const { return _isAbandoned; }

  // If the list was abandoned before, tells the waiter at once that it waits in vain.
  void Add(Waiter& waiter);
  void Swap(WaiterList& other);
  // Removes all waiters, and resumes them in order. One of them may destroy the list. If some throw errors, the others
  // still get their turn. Then the first error is thrown, and the ForgottenErrorHandler gets the others.
  void Complete();
  // Removes all waiters, and tells them that they wait in vain.
  void Abandon();

 private:
  // The waiters are linked in a ring. This link lies between the last waiter and the first, and stays when there are no
  // waiters. So adding and removing need no special case for an empty list.
  struct Ends final : Waiter {
    void OnCompleted() override {}
    void OnAbandoned() override {}
  };

  static void Move(Ends& from, Ends& to);
  template <class Tell>
  void TakeEach(Tell tell);

  Ends _ends;
  bool _isAbandoned = false;
};

// The base class of all coroutines, which can be resumed, and ended early. It is a Waiter, so that a Tasks object can
// keep its coroutines in a list, and end them together.
class Coroutine : private Waiter {
 public:
  // Keeps the result of a coroutine after the coroutine has ended. Finish gives the result to those who wait for it.
  class Result {
   public:
    virtual void Finish() = 0;

   protected:
    ~Result() = default;
  };

  static void* operator new(std::size_t size) { return AllocateFrame(size); }
  static void operator delete(void* frame, std::size_t size) noexcept { FreeFrame(frame, size); }

  std::suspend_never initial_suspend() const noexcept { return {}; }

  // Ends the coroutine early. A waiting coroutine is destroyed at once, and a running one as soon as it waits again.
  void End();

 protected:
  Coroutine() = default;
  ~Coroutine() = default;

  bool WasResumed() const { return _finished != nullptr; }

  // Runs after a coroutine's last line. Destroys the coroutine, and then resumes those who wait for its result. A
  // derived class returns a Last from final_suspend, and has a function TakeResult.
  struct Last {
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) const noexcept {
      Result** const finished = static_cast<Coroutine&>(handle.promise())._finished;
      Result* const result = handle.promise().TakeResult();
      handle.destroy();

      const bool hasResumed = finished != nullptr;
      if (hasResumed) {
        *finished = result;  // Resume finishes it
      } else {
        // The coroutine has ended without waiting, so nobody can wait for the result yet. Finish only notes the end.
        result->Finish();
      }
    }
    void await_resume() const noexcept {}
  };

 private:
  friend class CoroutineWaiter;
  friend class Framework::Tasks;

  void Resume();
  void OnCompleted() override {}
  void OnAbandoned() override { End(); }

  std::coroutine_handle<> _handle;  // set while the coroutine waits
  Result** _finished = nullptr;     // where Resume looks for the result, if the coroutine has ended meanwhile
  bool _hasToEnd = false;           // End was called while the coroutine was running
};

// Lets a coroutine wait for a WaiterList. Make it a member of the object that is passed to co_await:
//
//   bool await_ready() { return ...; }   // true if there is no need to wait
//   template <class Promise>
//   void await_suspend(std::coroutine_handle<Promise> handle) { _waiter.Suspend(handle, _whatItWaitsFor); }
//   T await_resume() { ... }             // returns the result of co_await
class CoroutineWaiter final : public Waiter {
 public:
  // If the coroutine was ended before, or the list was abandoned, destroys the coroutine, and this waiter with it.
  template <class Promise>
  void Suspend(std::coroutine_handle<Promise> handle, WaiterList& list) {
    _coroutine = &handle.promise();
    _coroutine->_handle = handle;
    if (_coroutine->_hasToEnd) {
      _coroutine->End();
    } else {
      list.Add(*this);
    }
  }
  // The coroutine then waits in two lists, and resumes as soon as one of them resumes it. Call Join before Suspend, and
  // only with a list that was not abandoned.
  template <class Promise>
  void Join(std::coroutine_handle<Promise> handle, WaiterList& list) {
    _coroutine = &handle.promise();
    list.Add(*this);
  }

 private:
  void OnCompleted() override { _coroutine->Resume(); }
  void OnAbandoned() override { _coroutine->End(); }

  Coroutine* _coroutine = nullptr;
};

}  // namespace Framework::Promises
