#include "Orvane.Tools/Awaiting/AwaitModel.h"

#include <algorithm>

namespace Tools {

IAsyncDispose::~IAsyncDispose() {
  if (!IsCompleted()) _state->Abandon();
  _state->Release();
}

void IAsyncDispose::Dispose() {
  Framework::Promises::StateBase& state = *_state;
  const Framework::Promises::StateBase::Hold hold(state);
  _isDisposed = true;
  Disposed.Raise();
  state.Abandon();
}

void IAsyncDispose::Fail(std::exception_ptr error) {
  Dispose();
  Framework::Promises::ThrowOperationError(std::move(error));
}

AndAwaitModel::AndAwaitModel(std::vector<std::unique_ptr<IDisposeModel<>>> models) : _models(std::move(models)) {
  OnCompleted();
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
  if (!std::ranges::all_of(_models, [](const auto& model) { return model->IsCompleted(); })) return;
  _subscriptions.clear();
  CallComplete();
}

}  // namespace Tools
