#include "Orvane.Framework/Promises/Cancellation.h"

namespace Framework {

void CancellationToken::OnCancelled(std::function<void()> callback) const {
  if (!_state) return;  // this token belongs to no source, so it is never cancelled
  if (_state->IsCancelled) {
    callback();
  } else {
    Promises::AddCallback(_state->Waiters, std::move(callback));
  }
}

void CancellationSource::Cancel() {
  const std::shared_ptr<CancellationToken::State> state = _token._state;  // whoever resumes may destroy this object
  if (state->IsCancelled) return;
  state->IsCancelled = true;
  state->Waiters.Complete();
}

}  // namespace Framework
