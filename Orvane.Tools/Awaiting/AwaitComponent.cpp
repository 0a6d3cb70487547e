#include "Orvane.Tools/Awaiting/AwaitComponent.h"

#include <utility>

namespace Tools {

void AwaitComponent::Dispose() {
  // _waiter is emptied first, because Dispose may call code that begins the next wait in this component.
  const std::unique_ptr<IAsyncDispose> model = std::move(_waiter);
  if (model) model->Dispose();
}

// A component keeps only one model at a time, which is an operation that a coroutine waits for.
void AwaitComponent::Hold(std::unique_ptr<IAsyncDispose> model) {
  if (IsAwaiting()) throw Framework::InvalidOperationError("waiter is started when previous is not completed");
  _waiter = std::move(model);
}

}  // namespace Tools
