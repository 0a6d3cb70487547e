#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

namespace Zendrik::Game {

// Shows the popup, and waits until it is closed. Then ends the wait of those who have called WaitCompletion. If the
// popup fails, they get the error too.
Awaiter<> BasePopupExecutor::Execute(PopupTriggerEvent triggerEvent) {
  try {
    co_await UntilOver(ExecuteInternal(triggerEvent));
  } catch (...) {
    _completionSource.ThrowException(std::current_exception());
    throw;
  }
  _completionSource.Complete();
}

}  // namespace Zendrik::Game
