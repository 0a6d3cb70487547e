#include "Orvane.Framework/Promises/Awaiter.h"

namespace Framework {
namespace {

ForgottenErrorHandler& Handler() {
  static ForgottenErrorHandler handler;
  return handler;
}

class Callback final : public Promises::Waiter {
 public:
  explicit Callback(std::function<void()> function) : _function(std::move(function)) {}

 private:
  void OnCompleted() override {
    const std::function<void()> function = std::move(_function);
    delete this;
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

void StateBase::Finish() {
  if (_waiters.IsEmpty() && !_exception) {  // most calls end before anybody waits for them
    _isCompleted = true;
    Release();
    return;
  }
  const Hold hold(*this);
  Release();
  if (_exception && ThrowsWhenFinished) {
    Abandon();
    ThrowOperationError(_exception);
  }
  Complete();
}

void AddCallback(WaiterList& list, std::function<void()> callback) {
  if (callback) list.Add(*new Callback(std::move(callback)));
}

void ForgetState(StateBase& state) {
  if (state.IsCompleted()) {
    ReportForgotten(state.Exception());
  } else if (!state.Waiters().IsAbandoned()) {
    AddCallback(state.Waiters(), [&state] { ReportForgotten(state.Exception()); });
  }
}

}  // namespace Promises
}  // namespace Framework
