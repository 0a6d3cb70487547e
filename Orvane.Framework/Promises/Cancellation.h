#pragma once

#include <functional>
#include <memory>

#include "Orvane.Framework/Promises/Awaiter.h"

// Cancels waits from outside:
//
//   CancellationSource source;
//   Awaiter<> show = Show(source.Token());
//   source.Cancel();   // in here, Show resumes if it waits with the token: its co_await throws a CancelledError
//
// If a source is destroyed without Cancel, nothing is cancelled.
namespace Framework {

// Tells an operation whether its CancellationSource has cancelled it. All copies of a token tell the same.
class CancellationToken {
 public:
  CancellationToken() = default;  // a token that is never cancelled

  bool IsCancelled() const { return _state && _state->IsCancelled; }
  void ThrowIfCancelled() const {
    if (IsCancelled()) throw CancelledError();
  }
  // Calls the callback before Cancel returns, or at once if the source is already cancelled.
  void OnCancelled(std::function<void()> callback) const;

 private:
  friend class CancellationSource;
  friend class CancellableWait;

  struct State {
    Promises::WaiterList Waiters;
    bool IsCancelled = false;
  };

  std::shared_ptr<State> _state;
};

class CancellationSource {
 public:
  CancellationSource() { _token._state = std::make_shared<CancellationToken::State>(); }
  CancellationSource(CancellationSource&&) noexcept = default;
  CancellationSource& operator=(CancellationSource&&) noexcept = default;

  const CancellationToken& Token() const { return _token; }
  bool IsCancelled() const { return _token.IsCancelled(); }
  // The waiting coroutines resume before Cancel returns, and one of them may destroy this object.
  void Cancel();

 private:
  CancellationToken _token;
};

// Waits until an operation is over, but doesn't read its result:
//
//   co_await CancellableWait(operation.Waiters(), token);
//
// If the token is cancelled first, throws a CancelledError.
class [[nodiscard]] CancellableWait {
 public:
  explicit CancellableWait(Promises::WaiterList& list, CancellationToken token = {})
      : _list(list), _token(std::move(token)) {}

  bool await_ready() const { return _token.IsCancelled(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) {
    const bool canBeCancelled = _token._state != nullptr;
    if (canBeCancelled) _cancelled.Join(handle, _token._state->Waiters);
    _completed.Suspend(handle, _list);
  }
  void await_resume() {
    // Either the end of the operation or the token has resumed the coroutine. The other one must not resume it again.
    _completed.Unlink();
    _cancelled.Unlink();
    _token.ThrowIfCancelled();
  }

 private:
  Promises::WaiterList& _list;
  CancellationToken _token;
  Promises::CoroutineWaiter _completed;
  Promises::CoroutineWaiter _cancelled;
};

// Waits for the result of an operation that takes no token itself. If the token is cancelled first, throws a
// CancelledError; the operation goes on all the same.
template <class T>
Awaiter<T> OrCancelled(Awaiter<T> operation, CancellationToken token) {
  // This only waits. The result or error is read in the next line.
  if (!operation.IsCompleted()) co_await CancellableWait(operation.Waiters(), std::move(token));
  co_return co_await std::move(operation);
}

}  // namespace Framework
