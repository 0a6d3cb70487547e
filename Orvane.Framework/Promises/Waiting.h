#pragma once

#include <coroutine>
#include <exception>

#include "Orvane.Framework/Promises/FramePool.h"

// What waits, and what it waits for.
//
// A suspended coroutine belongs to what it waits for. Completing resumes it inside the completing call; abandoning
// destroys it, which releases its locals and, in turn, whoever waits for it. The link between the two lives in the
// coroutine's frame and unlinks itself, so that either side may end first.
namespace Framework {
class Tasks;
}

namespace Framework::Promises {

class WaiterList;

// Hands an error that reaches nobody to the handler for such; a cancellation is none.
void ReportForgotten(const std::exception_ptr& exception);

// One link in the list of whatever is waited for.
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

  // Both are called after unlinking and may destroy the waiter.
  virtual void OnCompleted() = 0;
  virtual void OnAbandoned() = 0;

  Waiter* _previous = nullptr;
  Waiter* _next = nullptr;
};

// Everything that waits for one thing, in order. Destroying the list abandons what still waits.
class WaiterList {
 public:
  WaiterList() { _ends._previous = _ends._next = &_ends; }
  ~WaiterList() { Abandon(); }

  bool IsEmpty() const { return _ends._next == &_ends; }
  bool IsAbandoned() const { return _isAbandoned; }

  // Waiting for something that was abandoned ends the waiter at once.
  void Add(Waiter& waiter);
  // Exchanges the waiters of two lists.
  void Swap(WaiterList& other);
  // Takes the waiters out and completes them in order. The list may be destroyed by one of them. Each gets its turn
  // even when an earlier one failed; the first error then reaches the caller, and others are reported as forgotten.
  void Complete();
  void Abandon();

 private:
  struct Ends final : Waiter {
    void OnCompleted() override {}
    void OnAbandoned() override {}
  };

  static void Move(Ends& from, Ends& to);

  Ends _ends;
  bool _isAbandoned = false;
};

// What every coroutine of the system has in common; promise types derive from it.
class Coroutine : private Waiter {
 public:
  // Where a coroutine's outcome goes. It is finished once the coroutine's locals are gone.
  class Result {
   public:
    virtual void Finish() = 0;

   protected:
    ~Result() = default;
  };

  static void* operator new(std::size_t size) { return AllocateFrame(size); }
  static void operator delete(void* frame, std::size_t size) noexcept { FreeFrame(frame, size); }

  std::suspend_never initial_suspend() const noexcept { return {}; }

  // Ends a coroutine that waits at once, one that runs at its next wait.
  void End();

 protected:
  Coroutine() = default;
  ~Coroutine() = default;

  // The last wait of a promise type, which has to offer TakeResult.
  struct Last {
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) const noexcept {
      Result** finished = static_cast<Coroutine&>(handle.promise())._finished;
      Result* result = handle.promise().TakeResult();
      handle.destroy();
      // Nobody can wait yet for a coroutine that ends within the call that started it, so finishing can't fail here.
      if (finished) {
        *finished = result;
      } else {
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

  std::coroutine_handle<> _handle;  // set while it waits
  Result** _finished = nullptr;
  bool _hasToEnd = false;
};

// The part of an awaitable that lies in the waiting coroutine's frame:
//
//   bool await_ready() { return ...; }
//   template <class Promise>
//   void await_suspend(std::coroutine_handle<Promise> handle) { _waiter.Suspend(handle, _whatItWaitsFor); }
//   T await_resume() { ... }
class CoroutineWaiter final : public Waiter {
 public:
  // May destroy the coroutine, and with it this waiter.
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
  // Lets a second list end the same wait. Comes before Suspend; the list must not be abandoned.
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
