#pragma once

#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Awaiter.h"

// A model is an operation that coroutines can wait for, and that can be cancelled:
//
//   AwaitModel<int> answer;
//   const int five = co_await answer;   // in a coroutine, which waits here
//   answer.CallComplete(5);             // lets the coroutine go on with 5
//   answer.Dispose();                   // if this comes before CallComplete, the coroutine never goes on
//
// Dispose is no error: the coroutines that wait are ended, and their local variables destroyed. So a model must not be
// a local variable of the coroutine that waits for it. Usually, an AwaitComponent keeps the model.
namespace Tools {

// The part of a model that doesn't depend on the type of the result.
class IAsyncDispose {
 public:
  IAsyncDispose(const IAsyncDispose&) = delete;
  IAsyncDispose& operator=(const IAsyncDispose&) = delete;
  virtual ~IAsyncDispose();

  // True once the model is completed, even if it is disposed after that.
  bool IsCompleted() const { return _state->IsCompleted(); }
  // The coroutines that wait for the model never resume, and it can't be completed any more. A handler of Disposed may
  // destroy the model, so the caller must not use it after this call.
  virtual void Dispose();

  Framework::Event<> Disposed;

 protected:
  // `state` is the promise for which the coroutines wait.
  explicit IAsyncDispose(Framework::Promises::StateBase* state) : _state(state) { _state->Retain(); }

  bool IsDisposed() const { return _isDisposed; }
  Framework::Promises::StateBase& State() const { return *_state; }
  // Disposes the model, and throws the error to the caller, inside another error.
  [[noreturn]] void Fail(std::exception_ptr error);

 private:
  Framework::Promises::StateBase* _state;
  bool _isDisposed = false;
};

namespace Awaiting {

// The argument of BaseAsyncDisposeModel::Completed is the result of the operation, if there is one.
template <class T>
struct CompletedEvent {
  using Type = Framework::Event<const T&>;
};
template <>
struct CompletedEvent<void> {
  using Type = Framework::Event<>;
};

}  // namespace Awaiting

// T is the type of the result; void if there is none.
template <class T = void>
class BaseAsyncDisposeModel : public IAsyncDispose {
 public:
  // Nothing as long as the model isn't completed.
  const std::optional<T>& GetResult() const
    requires(!std::is_void_v<T>)
  {
    return TypedState().Value;
  }

  auto operator co_await() const {
    return Framework::Awaiter<T>(Framework::Promises::StateRef<T>(&TypedState())).operator co_await();
  }

  // Raised with the result, before the waiting coroutines resume.
  typename Awaiting::CompletedEvent<T>::Type Completed;

 protected:
  BaseAsyncDisposeModel() : IAsyncDispose(new Framework::Promises::State<T>) {}

  // Raises Completed, and then resumes the coroutines that wait. Does nothing if the model is disposed. A handler or a
  // coroutine may destroy the model, so the caller must not use it after this call.
  template <class... Result>
  void CallComplete(Result&&... result) {
    if (IsDisposed()) return;
    const Framework::Promises::StateRef<T> state(&TypedState());  // kept, for a handler may destroy this object
    state->SetCompleted();
    if constexpr (std::is_void_v<T>) {
      Completed.Raise();
    } else {
      state->Value.emplace(std::forward<Result>(result)...);
      Completed.Raise(*state->Value);
    }
    state->Complete();
  }

 private:
  Framework::Promises::State<T>& TypedState() const { return static_cast<Framework::Promises::State<T>&>(State()); }
};

// Another name of BaseAsyncDisposeModel, for code that only waits for an operation, and doesn't complete it.
template <class T = void>
using IDisposeModel = BaseAsyncDisposeModel<T>;

// An operation that any code can complete, by CallComplete.
template <class T = void>
class AwaitModel final : public BaseAsyncDisposeModel<T> {
 public:
  using BaseAsyncDisposeModel<T>::CallComplete;
  // Disposes the model, and throws the error to the caller of this function. The coroutines that wait for the model are
  // ended without getting the error.
  [[noreturn]] void SetException(std::exception_ptr error) { this->Fail(std::move(error)); }
};

// Completes once all of the models are completed. If one of them is disposed before, this model never completes.
class AndAwaitModel final : public BaseAsyncDisposeModel<> {
 public:
  explicit AndAwaitModel(std::vector<std::unique_ptr<IDisposeModel<>>> models);

  // Disposes only this model, and not the models that it waits for.
  void Dispose() override;

 private:
  void OnCompleted();

  std::vector<std::unique_ptr<IDisposeModel<>>> _models;
  std::vector<Framework::Subscription> _subscriptions;
};

}  // namespace Tools
