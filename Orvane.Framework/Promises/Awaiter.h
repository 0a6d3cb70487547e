#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <optional>
#include <type_traits>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Promises/Waiting.h"

// How the program waits for something without stopping: by promises and coroutines.
//
//   Awaiter<int> Sum(Awaiter<int> a, Awaiter<int> b) { co_return co_await a + co_await b; }
//
//   Deferred<int> deferred;
//   Awaiter<int> sum = Sum(deferred.GetAwaiter(), ToAsync(1));   // runs until it has to wait for `deferred`
//   deferred.Complete(2);                                        // in here, Sum goes on and ends
//   int three = sum.GetResult();
//
// A promise is a result that may come later. It has two sides: whoever has the Awaiter<T> waits for the result, and
// whoever has the Deferred<T> gives it. A coroutine is a function that returns an Awaiter<T> and uses co_await or
// co_return. A call runs it at once, up to the first co_await whose result isn't there yet. If it throws an error,
// whoever reads its result gets that error.
//
// A waiting coroutine belongs to what it waits for. If a Deferred is destroyed before it has given a result, the
// promise is abandoned: the coroutines that wait for it never resume. They are destroyed, with their local variables,
// and so are those that wait for them in turn.
//
// A member coroutine may use `this` after a co_await only if it ends together with its object. That is what Tasks are
// for.
//
// Promises belong to one thread.
namespace Framework {

namespace Promises {

// If an operation fails, its error goes either to those who wait for it, or to the code that has started, resumed or
// completed it. This function is for the second case: it throws the error inside another one.
[[noreturn]] void ThrowOperationError(std::exception_ptr exception);

// What the two sides of a promise share. State<T> adds the result. A state is deleted with the last StateRef to it.
class StateBase : public Pooled, public Coroutine::Result {
 public:
  void Retain() { ++_references; }
  void Release() {
    if (--_references == 0) delete this;
  }
  // True if others than the caller may still read the result. Otherwise, the caller can move it instead of copying it.
  bool IsShared() const { return _references > 1u + _holds; }

  // Keeps the state in memory while those who wait for it resume, because one of them may destroy everything else that
  // refers to the state. A Hold never reads the result, so IsShared doesn't count it.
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
  // Throws the operation's error if it has failed, and an empty Error if it isn't completed yet.
  void ThrowUnlessCompleted() const;

  void SetCompleted() { _isCompleted = true; }  // unlike Complete, resumes nobody
  void Complete();
  // There will never be a result. Destroys the coroutines that wait for it, and those that begin to wait later.
  void Abandon() { _waiters.Abandon(); }
  // Releases the coroutine's reference to this state.
  void Finish() final;

  // The coroutine that will give the result. Null if it comes from a Deferred, or if the coroutine has ended.
  Coroutine* Producer = nullptr;
  // True if a coroutine that returns an AwaitModelTask has failed after a wait. Then the code that has resumed it gets
  // the error, and those who wait are destroyed. Otherwise, those who wait get the error.
  bool ThrowsWhenFinished = false;

 protected:
  StateBase() = default;
  virtual ~StateBase() = default;

 private:
  WaiterList _waiters;
  std::exception_ptr _exception;
  std::uint32_t _references = 0;
  bool _isCompleted = false;
  std::uint8_t _holds = 0;  // how many of the references are Holds
};

template <class T>
class State final : public StateBase {
 public:
  std::optional<T> Value;
};
template <>
class State<void> final : public StateBase {};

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
  // The caller has to release the State.
  State<T>* Detach() { return std::exchange(_state, nullptr); }

 private:
  State<T>* _state = nullptr;
};

template <class T>
class CoroutinePromise;

// The callback is called once, when the wait is over, and never if the list is abandoned.
void AddCallback(WaiterList& list, std::function<void()> callback);
// For an operation for which nobody waits. Reports its error if it has failed, or as soon as it fails.
void ForgetState(StateBase& state);

}  // namespace Promises

// The side of a promise that waits: `co_await awaiter` returns the result. Copies wait for the same result.
template <class T = void>
class [[nodiscard]] Awaiter {
 public:
  using promise_type = Promises::CoroutinePromise<T>;

  explicit Awaiter(Promises::StateRef<T> state) : _state(std::move(state)) {}

  bool IsCompleted() const { return _state->IsCompleted(); }
  bool IsAbandoned() const { return _state->Waiters().IsAbandoned(); }  // there will never be a result
  bool IsFailed() const { return _state->Exception() != nullptr; }
  const std::exception_ptr& Exception() const { return _state->Exception(); }

  // Throws the operation's error if it has failed, and an empty Error if it isn't completed yet.
  std::add_lvalue_reference_t<const T> GetResult() const {
    _state->ThrowUnlessCompleted();
    if constexpr (!std::is_void_v<T>) return *_state->Value;
  }

  // Calls the callback once, when the operation succeeds or fails. If that has happened before, the callback isn't
  // called, unless the Deferred gives another result later.
  void OnCompleted(std::function<void()> callback) const {
    Promises::AddCallback(_state->Waiters(), std::move(callback));
  }
  // A CancellableWait uses this list to wait until the operation is over, without getting its result or its error.
  Promises::WaiterList& Waiters() const { return _state->Waiters(); }

  auto operator co_await() const& {
    static_assert(std::is_void_v<T> || std::is_copy_constructible_v<T>,
                  "this result can't be copied, so only one can wait for it: co_await std::move(awaiter)");
    return Wait{_state, {}};
  }
  auto operator co_await() && { return Wait{std::move(_state), {}}; }

 private:
  friend class Tasks;
  template <class U>
  friend void Forget(Awaiter<U> awaiter);

  // The compiler calls these functions for co_await.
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

// The side of a promise that gives the result. It may do so several times: each Complete replaces the result, and
// resumes those who have begun to wait since the previous call.
template <class T = void>
class Deferred {
 public:
  Deferred() : _state(new Promises::State<T>) {}
  Deferred(Deferred&&) noexcept = default;
  Deferred& operator=(Deferred&& other) noexcept {
    Deferred old(std::move(*this));  // ends those who wait for it, at the end of this function
    _state = std::move(other._state);
    return *this;
  }
  // If there is no result by now, there never will be one. So the coroutines that wait for it are destroyed.
  ~Deferred() {
    if (_state && !_state->IsCompleted()) _state->Abandon();
  }

  Awaiter<T> GetAwaiter() const { return Awaiter<T>(_state); }
  bool IsCompleted() const { return _state->IsCompleted(); }

  // All who wait for the result resume before this function returns.
  template <class... Value>
  void Complete(Value&&... value) {
    Promises::StateRef<T> state = _state;  // whoever resumes may destroy this object
    if constexpr (!std::is_void_v<T>) state->Value.emplace(std::forward<Value>(value)...);
    state->Complete();
  }
  // Does the same as Complete, but whoever reads the result gets this error.
  void ThrowException(std::exception_ptr exception) {
    Promises::StateRef<T> state = _state;
    state->SetException(std::move(exception));
    state->Complete();
  }

 private:
  Promises::StateRef<T> _state;
};

namespace Promises {

// Tells the compiler how to make a coroutine of a function that returns an Awaiter<T>: what the call returns, and where
// the result or the error goes. The names of its functions are given by the language.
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

  bool IsWanted() const { return _state->IsShared() || !_state->Waiters().IsEmpty(); }
  // Called at the end of the coroutine. The caller first destroys the coroutine, and then calls Finish on the result.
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

// Lets an operation go on that nobody waits for: `Forget(Save())`. If it fails, its error goes to the
// ForgottenErrorHandler. A CancelledError doesn't, for it isn't a failure.
template <class T>
void Forget(Awaiter<T> awaiter) {
  Promises::ForgetState(*awaiter._state.operator->());
}
using ForgottenErrorHandler = std::function<void(const std::exception_ptr&)>;
void SetForgottenErrorHandler(ForgottenErrorHandler handler);

// Ends the coroutines of an object together with the object. Make it the object's last member, so that it is destroyed
// first:
//
//   _tasks.Start(Load());   // Load may use `this` after each co_await
class Tasks {
 public:
  // Nobody waits for this operation. If it fails, its error goes to the ForgottenErrorHandler.
  template <class T>
  void Start(Awaiter<T> awaiter) {
    Forget(Own(std::move(awaiter)));
  }
  // Returns the operation, so that somebody can wait for it. If it fails, its error goes to those who wait:
  //
  //   co_await _tasks.Own(Load());
  template <class T>
  Awaiter<T> Own(Awaiter<T> awaiter) {
    // There is nothing to end if the coroutine is over, or if the result doesn't come from a coroutine.
    if (Promises::Coroutine* coroutine = awaiter._state->Producer) _running.Add(*coroutine);
    return awaiter;
  }

  // Whoever waits for the operation never resumes.
  template <class T>
  static void Stop(const Awaiter<T>& operation) {
    if (Promises::Coroutine* coroutine = operation._state->Producer) coroutine->End();
  }

  void Stop() {
    Promises::WaiterList running;
    running.Swap(_running);  // `running` is destroyed in here, and ends all that is in it
  }

 private:
  Promises::WaiterList _running;
};

}  // namespace Framework
