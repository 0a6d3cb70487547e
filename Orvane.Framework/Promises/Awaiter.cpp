#include "Orvane.Framework/Promises/Awaiter.h"

namespace Framework {
namespace {

ForgottenErrorHandler& Handler() {
  static ForgottenErrorHandler handler;
  return handler;
}

// The object deletes itself when it leaves the list in which it waits.
class Callback final : public Promises::Waiter {
 public:
  explicit Callback(std::function<void()> function) : _function(std::move(function)) {}

 private:
  void OnCompleted() override {
    const std::function<void()> function = std::move(_function);
    delete this;  // before the call, which may throw an error
    function();
  }
  void OnAbandoned() override { delete this; }

  std::function<void()> _function;
};

}  // namespace

void SetForgottenErrorHandler(ForgottenErrorHandler handler) {
  Handler() = std::move(handler);
}

namespace Promises {

// Reports an error that would go unnoticed, for instance because nobody waits for the operation that has failed. A
// cancelled wait isn't a failure, so it is ignored.
void ReportForgotten(const std::exception_ptr& exception) {
  if (!exception || !Handler()) return;
  try {
    std::rethrow_exception(exception);
  } catch (const CancelledError&) {
  } catch (...) {
    Handler()(exception);
  }
}

void ThrowOperationError(std::exception_ptr exception) {
  throw Error("async operation exception", std::move(exception));
}

void StateBase::ThrowUnlessCompleted() const {
  if (!_isCompleted) throw Error();
  if (_exception) std::rethrow_exception(_exception);
}

void StateBase::Complete() {
  _isCompleted = true;
  _waiters.Complete();
}

// Called when the coroutine that gives this result has ended.
void StateBase::Finish() {
  // Most coroutines end without an error, and before anybody waits for them. So this case comes first, and does as
  // little as possible.
  const bool hasNobodyToTell = _waiters.IsEmpty() && !_exception;
  if (hasNobodyToTell) {
    _isCompleted = true;
    Release();  // the coroutine's reference to this object
    return;
  }

  // A waiter can take the result without copying it if nobody else refers to this object. So the coroutine's reference
  // is released first. `hold` is a reference too, which keeps this object in memory until the end of this function. But
  // it never reads the result, so IsShared, which the waiter asks, leaves it out.
  const Hold hold(*this);
  Release();
  if (_exception && ThrowsWhenFinished) {
    // The coroutine returns an AwaitModelTask, whose error goes to the code that has just resumed the coroutine. Those
    // who wait for the result will never get one, so they are destroyed.
    Abandon();
    ThrowOperationError(_exception);
  }
  Complete();
}

void AddCallback(WaiterList& list, std::function<void()> callback) {
  if (callback) list.Add(*new Callback(std::move(callback)));
}

// Nobody waits for this operation, so its error would go unnoticed. Reports the error. If the operation succeeds,
// Exception() is null, and nothing is reported.
void ForgetState(StateBase& state) {
  if (state.IsCompleted()) {
    ReportForgotten(state.Exception());
  } else if (!state.Waiters().IsAbandoned()) {  // an abandoned operation never ends, so it can't fail
    // The callback lies in the list of `state` itself, so it can't be called after `state` is deleted.
    AddCallback(state.Waiters(), [&state] { ReportForgotten(state.Exception()); });
  }
}

}  // namespace Promises
}  // namespace Framework
