#include "Zendrik.Scripts/Interface/Widgets/WidgetExecutor.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

// Shows the widget, and goes through the steps of its turn, such as waiting until it is hidden. After each step, waits
// until no blocking screen is shown any more: GlobalWidgetsFlag is true while one is.
Awaiter<> IWidgetStrategy::ExecuteShowing(BaseWidgetExecutor& executor, CancellationToken token) {
  _activation.reset();  // of the widget's last turn; ShowViewModel stores the new one
  ShowViewModel();
  for (const auto& step : GetExecutionTasks(executor, token)) {
    co_await step();
    const auto isUnblocked = [this] { return !_uiFeedbackContext.GlobalWidgetsFlag.Value(); };
    co_await UntilOrCancelled(isUnblocked, token);
  }
}

Awaiter<> IWidgetStrategy::UntilOrCancelled(std::function<bool()> condition, CancellationToken token) {
  do {
    co_await Engine::NextFrame();
  } while (!token.IsCancelled() && !condition());
}

Awaiter<> IWidgetStrategy::UntilShown(CancellationToken token) {
  const auto isActivated = [this] { return _activation && _activation->IsCompleted(); };
  co_await UntilOrCancelled([&] { return IsShown() || isActivated(); }, token);
  if (isActivated()) _activation->GetResult();  // throws the error if the activation has failed
}

Awaiter<> BaseWidgetExecutor::Execute(CancellationToken token) {
  if (!_widgetStrategy->CheckStartExecution(*this)) co_return;
  _widgetState.SetValue(WidgetExecutingState::Executing);
  co_await _widgetStrategy->ExecuteShowing(*this, token);
}

Awaiter<> BaseWidgetExecutor::StopExecuting(CancellationToken token) {
  if (!_widgetStrategy->CheckCanStopExecution(*this)) co_return;
  _widgetState.SetValue(WidgetExecutingState::Stopping);
  co_await _widgetStrategy->OnStopExecuting(*this, token);
}

void BaseWidgetExecutor::DropNone(bool forceDeactivate) {
  _widgetState.SetValue(WidgetExecutingState::None);
  if (forceDeactivate) _widgetStrategy->ForceDeactivate();
}

// Called when the widget's turn is over, but the last of its animation can still be seen. The state AlmostEnded lets
// the next widget come already. Waits until this one has disappeared, and then sets its state to None.
Awaiter<> BaseWidgetExecutor::StopWaiting(CancellationToken token) {
  _widgetState.SetValue(WidgetExecutingState::AlmostEnded);
  do {
    co_await Engine::NextFrame();
    const bool hasOtherState = _widgetState.Value() != WidgetExecutingState::AlmostEnded;
    if (hasOtherState) co_return;  // for example, the widget is already shown again
  } while (_widgetStrategy->IsShown() && !token.IsCancelled());
  DropNone(/*forceDeactivate=*/token.IsCancelled());
}

}  // namespace Zendrik::Game
