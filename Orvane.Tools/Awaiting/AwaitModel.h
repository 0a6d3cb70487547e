#pragma once

#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Awaiter.h"

// Operations that coroutines wait for and that their holder can call off.
//
//   co_await model;    // continues inside the completing call; never, when the model is disposed first
//
// Calling off is no error: the coroutines that wait are ended and their locals released. A model belongs to an
// AwaitComponent or to another owner outside the coroutine that waits for it.
namespace Tools {

// What all models have in common.
class IAsyncDispose {
 public:
  IAsyncDispose(const IAsyncDispose&) = delete;
  IAsyncDispose& operator=(const IAsyncDispose&) = delete;
  virtual ~IAsyncDispose();

  // Stays true when a completed model is disposed.
  bool IsCompleted() const { return _state->IsCompleted(); }
  // Calls the operation off: later completions are ignored. The model may be destroyed by one of those who hear of it.
  virtual void Dispose();

  Framework::Event<> Disposed;

 protected:
  explicit IAsyncDispose(Framework::Promises::StateBase* state) : _state(state) { _state->Retain(); }

  bool IsDisposed() const { return _isDisposed; }
  Framework::Promises::StateBase& State() const { return *_state; }
  // Disposes, and fails with the error inside an "async operation exception".
  [[noreturn]] void Fail(std::exception_ptr error);

 private:
  Framework::Promises::StateBase* _state;
  bool _isDisposed = false;
};

namespace Awaiting {

template <class T>
struct CompletedEvent {
  using Type = Framework::Event<const T&>;
};
template <>
struct CompletedEvent<void> {
  using Type = Framework::Event<>;
};

}  // namespace Awaiting

// The base of commands and other long-running operations, with or without a result.
template <class T = void>
class BaseAsyncDisposeModel : public IAsyncDispose {
 public:
  // Nothing until there is one.
  const std::optional<T>& GetResult() const
    requires(!std::is_void_v<T>)
  {
    return TypedState().Value;
  }

  auto operator co_await() const {
    return Framework::Awaiter<T>(Framework::Promises::StateRef<T>(&TypedState())).operator co_await();
  }

  // Carries the result.
  typename Awaiting::CompletedEvent<T>::Type Completed;

 protected:
  BaseAsyncDisposeModel() : IAsyncDispose(new Framework::Promises::State<T>) {}

  // Tells the handlers of Completed first, then resumes the coroutines. Does nothing once the model is disposed. The
  // model may be destroyed in here: whatever calls this does nothing with it afterwards.
  template <class... Result>
  void CallComplete(Result&&... result) {
    if (IsDisposed()) return;
    const Framework::Promises::StateRef<T> state(&TypedState());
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

// How those who hold and wait for a model name it.
template <class T = void>
using IDisposeModel = BaseAsyncDisposeModel<T>;

// A model that anybody may complete.
template <class T = void>
class AwaitModel final : public BaseAsyncDisposeModel<T> {
 public:
  using BaseAsyncDisposeModel<T>::CallComplete;
  // Disposes the model; the error goes to the caller, not to those who wait.
  [[noreturn]] void SetException(std::exception_ptr error) { this->Fail(std::move(error)); }
};

// Completes when all of its models have; one that is disposed keeps it waiting.
class AndAwaitModel final : public BaseAsyncDisposeModel<> {
 public:
  explicit AndAwaitModel(std::vector<std::unique_ptr<IDisposeModel<>>> models);

  // Leaves the models alone.
  void Dispose() override;

 private:
  void OnCompleted();

  std::vector<std::unique_ptr<IDisposeModel<>>> _models;
  std::vector<Framework::Subscription> _subscriptions;
};

}  // namespace Tools
