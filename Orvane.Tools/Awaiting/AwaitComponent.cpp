#include "Orvane.Tools/Awaiting/AwaitComponent.h"

#include <utility>

namespace Tools {

// Ends the current wait. A coroutine that waits is ended too, and never resumes.
void AwaitComponent::Dispose() {
  // _waiter is emptied first, because Dispose may call code that begins the next wait in this component.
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
