#include "Zendrik.Scripts/Interface/Widgets/WidgetExecutor.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

// Shows the widget, and then does its steps, each when the one before has ended. The usual steps wait until the widget
// is shown, then until it is hidden, and then let the next one come.
Awaiter<> IWidgetStrategy::ExecuteShowing(BaseWidgetExecutor& executor, CancellationToken token) {
  // While a blocking screen is shown, the widget's turn stands still.
  const auto isUnblocked = [this] { return !_uiFeedbackContext.GlobalWidgetsFlag.Value(); };

  _activation.reset();  // that of an earlier turn, which has ended
  ShowViewModel();      // usually sets _activation, for which UntilShown waits
  for (const auto& step : GetExecutionTasks(executor, token)) {
    co_await step();
    co_await UntilOrCancelled(isUnblocked, token);
  }
}

Awaiter<> IWidgetStrategy::UntilOrCancelled(std::function<bool()> condition, CancellationToken token) {
  do {
    co_await Engine::NextFrame();
  } while (!token.IsCancelled() && !condition());
}

// ShowViewModel has begun to show the widget, and `_activation` completes when that is done. The widget may even be
// hidden again by then.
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

// Called, for example, when a more urgent widget has come.
Awaiter<> BaseWidgetExecutor::StopExecuting(CancellationToken token) {
  if (!_widgetStrategy->CheckCanStopExecution(*this)) co_return;
  _widgetState.SetValue(WidgetExecutingState::Stopping);
  co_await _widgetStrategy->OnStopExecuting(*this, token);
}

void BaseWidgetExecutor::DropNone(bool forceDeactivate) {
  _widgetState.SetValue(WidgetExecutingState::None);
  if (forceDeactivate) _widgetStrategy->ForceDeactivate();
}

// From now on, the next widget of the queue stops waiting for this one, although its last moments can still be seen.
// Ends when it has disappeared.
Awaiter<> BaseWidgetExecutor::StopWaiting(CancellationToken token) {
  _widgetState.SetValue(WidgetExecutingState::AlmostEnded);  // lets the next widget come
  do {
    co_await Engine::NextFrame();
    const bool hasOtherState = _widgetState.Value() != WidgetExecutingState::AlmostEnded;
    if (hasOtherState) co_return;  // for example, the widget is already shown again
  } while (_widgetStrategy->IsShown() && !token.IsCancelled());

  // A cancelled token ends the loop early, while the widget may still be shown.
  const bool hasEndedEarly = token.IsCancelled();
  DropNone(/*forceDeactivate=*/hasEndedEarly);  // sets the state to None; a widget that is still shown is hidden
}

}  // namespace Zendrik::Game
