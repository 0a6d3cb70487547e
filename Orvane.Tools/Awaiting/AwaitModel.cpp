#include "Orvane.Tools/Awaiting/AwaitModel.h"

#include <algorithm>

namespace Tools {

// Destroys the coroutines that still wait for the operation, because there will never be a result.
IAsyncDispose::~IAsyncDispose() {
  if (!IsCompleted()) _state->Abandon();
  _state->Release();
}

// Cancels the operation, so there will never be a result.
void IAsyncDispose::Dispose() {
  // Handlers of Disposed may destroy this object. So after Raise, only its state is used, which `hold` keeps in memory.
  Framework::Promises::StateBase& state = *_state;
  const Framework::Promises::StateBase::Hold hold(state);
  _isDisposed = true;
  Disposed.Raise();
  state.Abandon();  // destroys the coroutines that wait for the result
}

// Throws the error to the caller of this function, and ends the coroutines that wait.
void IAsyncDispose::Fail(std::exception_ptr error) {
  Dispose();
  Framework::Promises::ThrowOperationError(std::move(error));
}

AndAwaitModel::AndAwaitModel(std::vector<std::unique_ptr<IDisposeModel<>>> models) : _models(std::move(models)) {
  OnCompleted();  // all of them may be completed already
  if (IsCompleted()) return;
  for (const auto& model : _models) {
    _subscriptions.push_back(model->Completed.Listen(Framework::On<&AndAwaitModel::OnCompleted>(this)));
  }
}

void AndAwaitModel::Dispose() {
  _subscriptions.clear();
  IDisposeModel<>::Dispose();
}

void AndAwaitModel::OnCompleted() {
  const bool areAllCompleted = std::ranges::all_of(_models, [](const auto& model) { return model->IsCompleted(); });
  if (!areAllCompleted) return;
  _subscriptions.clear();
  CallComplete();
}

}  // namespace Tools
