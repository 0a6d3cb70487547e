/*
 * Runs a popup to its end and passes the outcome, success or exception, on to those who await
 * WaitCompletion.
 */
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

namespace Zendrik::Game {

Awaiter<> BasePopupExecutor::Execute(PopupTriggerEvent triggerEvent) {
  try {
    co_await UntilOver(ExecuteInternal(triggerEvent));
  } catch (...) {
    _completionSource.ThrowException(std::current_exception());  // for those who have called WaitCompletion
    // Whoever awaits Execute gets the exception too.
    throw;
  }
  _completionSource.Complete();
}

}  // namespace Zendrik::Game
