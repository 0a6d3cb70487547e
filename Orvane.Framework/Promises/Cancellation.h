#pragma once

#include <functional>
#include <memory>

#include "Orvane.Framework/Promises/Awaiter.h"

// Calls off waits from outside.
//
//   CancellationSource source;
//   Awaiter<> show = Show(source.Token());
//   source.Cancel();   // what waits with the token resumes in here, with a CancelledError
//
// A source that goes without cancelling leaves the waits as they are.
namespace Framework {

class CancellationToken {
 public:
  CancellationToken() = default;  // one that is never cancelled

  bool IsCancelled() const { return _state && _state->IsCancelled; }
  void ThrowIfCancelled() const {
    if (IsCancelled()) throw CancelledError();
  }
  // Calls back inside Cancel, or at once when that has been.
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
  // Whoever waits resumes in here and may destroy this object.
  void Cancel();

 private:
  CancellationToken _token;
};

// Waits for the next completion of a list; a cancelled token ends the wait with a CancelledError.
class [[nodiscard]] CancellableWait {
 public:
  explicit CancellableWait(Promises::WaiterList& list, CancellationToken token = {})
      : _list(list), _token(std::move(token)) {}

  bool await_ready() const { return _token.IsCancelled(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) {
    if (_token._state) _cancelled.Join(handle, _token._state->Waiters);
    _completed.Suspend(handle, _list);
  }
  void await_resume() {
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

// Waits for an operation that knows of no token. Cancelling ends only the wait.
template <class T>
Awaiter<T> OrCancelled(Awaiter<T> operation, CancellationToken token) {
  if (!operation.IsCompleted()) co_await CancellableWait(operation.Waiters(), std::move(token));
  co_return co_await std::move(operation);
}

}  // namespace Framework
