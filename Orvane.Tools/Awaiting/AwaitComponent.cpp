#include "Orvane.Tools/Awaiting/AwaitComponent.h"

#include <utility>

namespace Tools {

// Ends the current wait. A coroutine that waits is ended too, and never resumes.
void AwaitComponent::Dispose() {
  // The model is taken out of the component before it is disposed, because a handler of Disposed may already create the
  // next model.
  const std::unique_ptr<IAsyncDispose> model = std::move(_waiter);
  if (model) model->Dispose();
}

// Stores a model, which is an operation that a coroutine waits for. Throws an error if the previous operation isn't
// completed yet, because the component keeps only one at a time.
void AwaitComponent::Hold(std::unique_ptr<IAsyncDispose> model) {
  if (IsAwaiting()) throw Framework::InvalidOperationError("waiter is started when previous is not completed");
  _waiter = std::move(model);
}

}  // namespace Tools
