#include "Orvane.Tools/Awaiting/AwaitComponent.h"

#include <utility>

namespace Tools {

void AwaitComponent::Dispose() {
  if (const std::unique_ptr<IAsyncDispose> model = std::move(_waiter)) model->Dispose();
}

void AwaitComponent::Hold(std::unique_ptr<IAsyncDispose> model) {
  if (IsAwaiting()) throw Framework::InvalidOperationError("waiter is started when previous is not completed");
  _waiter = std::move(model);
}

}  // namespace Tools
