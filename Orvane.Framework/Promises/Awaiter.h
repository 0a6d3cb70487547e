#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <optional>
#include <type_traits>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Promises/Waiting.h"

// The system's promise. Awaiter<T> is the side that waits, Deferred<T> the side that completes; a coroutine that
// returns an Awaiter<T> starts at once on the caller's stack.
//
//   Awaiter<int> Sum(Awaiter<int> a, Awaiter<int> b) { co_return co_await a + co_await b; }
//
//   Deferred<int> deferred;
//   Awaiter<int> sum = Sum(deferred.GetAwaiter(), Ready(1));
//   deferred.Complete(2);   // Sum resumes and ends in here
//
// Dropping a Deferred that was never completed ends the coroutines that wait for it: they do not resume, their locals
// are released. A failure of a coroutine's body is thrown where its result is read. Promises belong to one thread.
namespace Framework {

namespace Promises {

// Reports the failure of an operation to whoever made it go on.
[[noreturn]] void ThrowOperationError(std::exception_ptr exception);

class StateBase : public Pooled, public Coroutine::Result {
 public:
  void Retain() { ++_references; }
  void Release() {
    if (--_references == 0) delete this;
  }
  // Whether anybody but the caller may still read the result.
  bool IsShared() const { return _references > 1u + _holds; }

  // Keeps a state alive while its waiters are told.
  class Hold {
   public:
    explicit Hold(StateBase& state) : _state(state) {
      _state.Retain();
      ++_state._holds;
    }
    ~Hold() {
      --_state._holds;
      _state.Release();
    }
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;

   private:
    StateBase& _state;
  };

  bool IsCompleted() const { return _isCompleted; }
  const std::exception_ptr& Exception() const { return _exception; }
  WaiterList& Waiters() { return _waiters; }
  void SetException(std::exception_ptr exception) { _exception = std::move(exception); }
  void ThrowUnlessCompleted() const;

  // Counts as completed from here on; those who wait are served by Complete.
  void SetCompleted() { _isCompleted = true; }
  void Complete();
  void Abandon() { _waiters.Abandon(); }
  // Completes, and gives up the reference that the ended coroutine held.
  void Finish() final;

  // The coroutine that will complete it, while there is one.
  Coroutine* Producer = nullptr;
  // A coroutine that fails abandons those who wait, and its error leaves the call that resumed it.
  bool ThrowsWhenFinished = false;

 protected:
  StateBase() = default;
  virtual ~StateBase() = default;

 private:
  WaiterList _waiters;
  std::exception_ptr _exception;
  std::uint32_t _references = 0;
  bool _isCompleted = false;
  std::uint8_t _holds = 0;
};

template <class T>
class State final : public StateBase {
 public:
  std::optional<T> Value;
};
template <>
class State<void> final : public StateBase {};

// A counted reference to a state.
template <class T>
class StateRef {
 public:
  StateRef() = default;
  explicit StateRef(State<T>* state) : _state(state) {
    if (_state) _state->Retain();
  }
  StateRef(const StateRef& other) : StateRef(other._state) {}
  StateRef(StateRef&& other) noexcept : _state(other.Detach()) {}
  StateRef& operator=(StateRef other) noexcept {
    std::swap(_state, other._state);
    return *this;
  }
  ~StateRef() {
    if (_state) _state->Release();
  }

  State<T>* operator->() const { return _state; }
  explicit operator bool() const { return _state != nullptr; }
  State<T>* Detach() { return std::exchange(_state, nullptr); }

 private:
  State<T>* _state = nullptr;
};

template <class T>
class CoroutinePromise;

// Runs a callback when what it waits for completes.
void AddCallback(WaiterList& list, std::function<void()> callback);
void ForgetState(StateBase& state);

}  // namespace Promises

template <class T = void>
class [[nodiscard]] Awaiter {
 public:
  using promise_type = Promises::CoroutinePromise<T>;

  explicit Awaiter(Promises::StateRef<T> state) : _state(std::move(state)) {}

  bool IsCompleted() const { return _state->IsCompleted(); }
  // Will never complete.
  bool IsAbandoned() const { return _state->Waiters().IsAbandoned(); }
  bool IsFailed() const { return _state->Exception() != nullptr; }
  const std::exception_ptr& Exception() const { return _state->Exception(); }

  // Throws when not completed, and the body's error when that failed.
  std::add_lvalue_reference_t<const T> GetResult() const {
    _state->ThrowUnlessCompleted();
    if constexpr (!std::is_void_v<T>) return *_state->Value;
  }

  // Calls back at the next completion, not for one that has already been.
  void OnCompleted(std::function<void()> callback) const {
    Promises::AddCallback(_state->Waiters(), std::move(callback));
  }
  // Whoever waits for the next completion, whatever comes of it.
  Promises::WaiterList& Waiters() const { return _state->Waiters(); }

  auto operator co_await() const& {
    static_assert(std::is_void_v<T> || std::is_copy_constructible_v<T>,
                  "a result that can only be moved is for one who waits: co_await std::move(awaiter)");
    return Wait{_state, {}};
  }
  auto operator co_await() && { return Wait{std::move(_state), {}}; }

 private:
  friend class Tasks;
  template <class U>
  friend void Forget(Awaiter<U> awaiter);

  struct Wait {
    Promises::StateRef<T> State;
    Promises::CoroutineWaiter Waiter;

    bool await_ready() const { return State->IsCompleted(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) {
      Waiter.Suspend(handle, State->Waiters());
    }
    T await_resume() {
      State->ThrowUnlessCompleted();
      if constexpr (std::is_void_v<T>) {
        return;
      } else if constexpr (!std::is_copy_constructible_v<T>) {
        return std::move(*State->Value);
      } else {
        if (!State->IsShared()) return std::move(*State->Value);
        return *State->Value;
      }
    }
  };

  Promises::StateRef<T> _state;
};

// The completing side. It may complete more than once: the last value stands, and each completion serves those who came
// to wait since the one before.
template <class T = void>
class Deferred {
 public:
  Deferred() : _state(new Promises::State<T>) {}
  Deferred(Deferred&&) noexcept = default;
  Deferred& operator=(Deferred&& other) noexcept {
    Deferred old(std::move(*this));
    _state = std::move(other._state);
    return *this;
  }
  ~Deferred() {
    if (_state && !_state->IsCompleted()) _state->Abandon();
  }

  Awaiter<T> GetAwaiter() const { return Awaiter<T>(_state); }
  bool IsCompleted() const { return _state->IsCompleted(); }

  // Resumes everyone who waits, in order, within this call; one of them may destroy this object.
  template <class... Value>
  void Complete(Value&&... value) {
    Promises::StateRef<T> state = _state;
    if constexpr (!std::is_void_v<T>) state->Value.emplace(std::forward<Value>(value)...);
    state->Complete();
  }
  void ThrowException(std::exception_ptr exception) {
    Promises::StateRef<T> state = _state;
    state->SetException(std::move(exception));
    state->Complete();
  }

 private:
  Promises::StateRef<T> _state;
};

namespace Promises {

template <class T>
class CoroutinePromiseBase : public Coroutine {
 public:
  CoroutinePromiseBase() : _state(new State<T>) { _state->Producer = this; }
  CoroutinePromiseBase(const CoroutinePromiseBase&) = delete;
  CoroutinePromiseBase& operator=(const CoroutinePromiseBase&) = delete;
  ~CoroutinePromiseBase() {
    if (!_state) return;
    _state->Producer = nullptr;
    _state->Abandon();
  }

  Awaiter<T> get_return_object() { return Awaiter<T>(_state); }
  Last final_suspend() const noexcept { return {}; }
  void unhandled_exception() { _state->SetException(std::current_exception()); }

  // Whether anybody waits for the result, or may still read it.
  bool IsWanted() const { return _state->IsShared() || !_state->Waiters().IsEmpty(); }
  Result* TakeResult() {
    _state->Producer = nullptr;
    return _state.Detach();
  }

 protected:
  StateRef<T> _state;
};

template <class T>
class CoroutinePromise : public CoroutinePromiseBase<T> {
 public:
  template <class Value = T>
  void return_value(Value&& value) {
    this->_state->Value.emplace(std::forward<Value>(value));
  }
};
template <>
class CoroutinePromise<void> : public CoroutinePromiseBase<void> {
 public:
  void return_void() const {}
};

}  // namespace Promises

// A promise that is complete from the start.
template <class T>
Awaiter<std::decay_t<T>> ToAsync(T&& value) {
  Deferred<std::decay_t<T>> deferred;
  deferred.Complete(std::forward<T>(value));
  return deferred.GetAwaiter();
}
inline Awaiter<> ToAsync() {
  Deferred<> deferred;
  deferred.Complete();
  return deferred.GetAwaiter();
}

// For operations that nobody waits for: a failure (a cancellation is none) reaches the handler below.
template <class T>
void Forget(Awaiter<T> awaiter) {
  Promises::ForgetState(*awaiter._state.operator->());
}
using ForgottenErrorHandler = std::function<void(const std::exception_ptr&)>;
void SetForgottenErrorHandler(ForgottenErrorHandler handler);

// Coroutines that end with their owner. Whatever uses "this" after a wait is started through one of these, the last
// member of its class:
//
//   _tasks.Start(Load());
class Tasks {
 public:
  template <class T>
  void Start(Awaiter<T> awaiter) {
    Forget(Own(std::move(awaiter)));
  }
  // The same for an operation that somebody waits for, who is the one to hear of a failure.
  template <class T>
  Awaiter<T> Own(Awaiter<T> awaiter) {
    if (Promises::Coroutine* coroutine = awaiter._state->Producer) _running.Add(*coroutine);
    return awaiter;
  }

  // Ends one operation: whoever waits for it never resumes.
  template <class T>
  static void Stop(const Awaiter<T>& operation) {
    if (Promises::Coroutine* coroutine = operation._state->Producer) coroutine->End();
  }

  // Ends what is running; others may be started afterwards.
  void Stop() {
    Promises::WaiterList running;
    running.Swap(_running);
  }

 private:
  Promises::WaiterList _running;
};

}  // namespace Framework
