#include "Zendrik.Scripts/Interface/Widgets/WidgetExecutor.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

// Shows the widget, which is a panel over the HUD. Then does the steps that GetExecutionTasks returns, one after the
// other. For example, one of them waits until the widget is hidden.
Awaiter<> IWidgetStrategy::ExecuteShowing(BaseWidgetExecutor& executor, CancellationToken token) {
  // While a blocking screen is shown (GlobalWidgetsFlag), the widget's turn stands still: the next step begins only
  // when this screen is closed.
  const auto isUnblocked = [this] { return !_uiFeedbackContext.GlobalWidgetsFlag.Value(); };

  // One of the steps is UntilShown, which looks at `_activation`. Forget that of the last time, or UntilShown would
  // think that the widget is shown already.
  _activation.reset();
  ShowViewModel();
  for (const auto& step : GetExecutionTasks(executor, token)) {
    co_await step();
    co_await UntilOrCancelled(isUnblocked, token);
  }
}

// Waits until the condition is true or the token is cancelled, but at least one frame.
Awaiter<> IWidgetStrategy::UntilOrCancelled(std::function<bool()> condition, CancellationToken token) {
  do {
    co_await Engine::NextFrame();
  } while (!token.IsCancelled() && !condition());
}

// Waits until the widget is shown. ShowViewModel has begun to show it, and `_activation` completes when that is done.
// The widget may even be hidden again by then.
Awaiter<> IWidgetStrategy::UntilShown(CancellationToken token) {
  const auto isActivated = [this] { return _activation && _activation->IsCompleted(); };
  co_await UntilOrCancelled([&] { return IsShown() || isActivated(); }, token);
  if (isActivated()) _activation->GetResult();  // throws the error if the activation has failed
}

// Shows the widget, which is a panel over the HUD, and waits until it is hidden or about to disappear. Does nothing if
// the widget can't be shown now.
Awaiter<> BaseWidgetExecutor::Execute(CancellationToken token) {
  if (!_widgetStrategy->CheckStartExecution(*this)) co_return;
  _widgetState.SetValue(WidgetExecutingState::Executing);
  co_await _widgetStrategy->ExecuteShowing(*this, token);
}

// Interrupts the widget, for example because a more urgent one has come, and waits until it is hidden. Does nothing if
// the widget can't be interrupted now.
Awaiter<> BaseWidgetExecutor::StopExecuting(CancellationToken token) {
  if (!_widgetStrategy->CheckCanStopExecution(*this)) co_return;
  _widgetState.SetValue(WidgetExecutingState::Stopping);
  co_await _widgetStrategy->OnStopExecuting(*this, token);
}

// Sets the widget's state to None, so that it doesn't count as shown any more. If `forceDeactivate` is true, also hides
// the widget at once.
void BaseWidgetExecutor::DropNone(bool forceDeactivate) {
  _widgetState.SetValue(WidgetExecutingState::None);
  if (forceDeactivate) _widgetStrategy->ForceDeactivate();
}

// Called when the widget, a panel over the HUD, is almost hidden. The next widget doesn't have to wait any more, but
// this one can still be seen for a moment. Sets its state to None when it has disappeared.
Awaiter<> BaseWidgetExecutor::StopWaiting(CancellationToken token) {
  _widgetState.SetValue(WidgetExecutingState::AlmostEnded);  // lets the next widget come
  do {
    co_await Engine::NextFrame();
    const bool hasOtherState = _widgetState.Value() != WidgetExecutingState::AlmostEnded;
    if (hasOtherState) co_return;  // for example, the widget is already shown again
  } while (_widgetStrategy->IsShown() && !token.IsCancelled());

  // A cancelled token ends the loop early, while the widget may still be shown. In that case, DropNone also hides it.
  const bool hasEndedEarly = token.IsCancelled();
  DropNone(/*forceDeactivate=*/hasEndedEarly);  // sets the state to None
}

}  // namespace Zendrik::Game
