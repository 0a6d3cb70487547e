#include "Orvane.Tools/Awaiting/AwaitComponent.h"

#include <utility>

namespace Tools {

// Ends the present wait: whoever waits never resumes.
void AwaitComponent::Dispose() {
  // The model leaves the component first: those who hear of its end may already create the next one.
  const std::unique_ptr<IAsyncDispose> model = std::move(_waiter);
  if (model) model->Dispose();
}

// Keeps the model that the owner waits for from now on.
void AwaitComponent::Hold(std::unique_ptr<IAsyncDispose> model) {
  if (IsAwaiting()) throw Framework::InvalidOperationError("waiter is started when previous is not completed");
  _waiter = std::move(model);
}

}  // namespace Tools
