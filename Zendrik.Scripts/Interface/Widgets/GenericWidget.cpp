#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

bool GenericWidgetStrategyBase::CheckStartExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() != WidgetExecutingState::Executing;
}

bool GenericWidgetStrategyBase::CheckCanStopExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() == WidgetExecutingState::Executing;
}

// Returns what has to be done from when the widget is shown until the next one can come. ExecuteShowing calls these
// functions one after the other: wait until the widget is shown, wait until its view or its feature hides it, and end
// its turn.
IWidgetStrategy::Steps GenericWidgetStrategyBase::GetExecutionTasks(BaseWidgetExecutor& executor,
                                                                    CancellationToken token) {
  return {
      [this, token] { return UntilShown(token); },
      [this, token] { return UntilLeaving(token); },
      [&executor, token] {
        OnEndAction(/*expected=*/WidgetExecutingState::Executing, executor, token);
        return Framework::ToAsync();  // this step takes no time
      },
  };
}

// Called when the widget is interrupted. Waits until it is hidden, and then ends its turn.
Awaiter<> GenericWidgetStrategyBase::OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) {
  co_await UntilLeaving(token);
  OnEndAction(WidgetExecutingState::Stopping, executor, token);
}

// Waits until the widget is hidden, or until the animation that hides it has almost ended. The next widget may come
// then.
Awaiter<> GenericWidgetStrategyBase::UntilLeaving(CancellationToken token) {
  const Awaiter<> timeForLoading = Engine::Seconds(MaxSecondsWithoutView);
  co_await UntilOrCancelled(
      [&] {
        // Usually, the view hides the widget after a few seconds. If the widget has no view by now, the view couldn't
        // be loaded, and nothing would ever hide the widget. So hide it here.
        const bool hasFailedToLoad = timeForLoading.IsCompleted() && !_widget.IsAttached.Value();
        if (hasFailedToLoad) ForceDeactivate();
        return !IsShown() || _widget.AnimationHideAlmostEnded.Value();
      },
      token);
}

// Ends the turn of a widget, which is a panel over the HUD. `expected` is Executing if the turn is over by itself, and
// Stopping if the widget was interrupted.
void GenericWidgetStrategyBase::OnEndAction(WidgetExecutingState expected, BaseWidgetExecutor& executor,
                                            const CancellationToken& token) {
  if (token.IsCancelled()) return executor.DropNone(/*forceDeactivate=*/true);  // hides the widget at once

  // For an interrupted widget, this function is called twice: by OnStopExecuting, and at the usual end of the turn.
  // Only the first of these calls expects the state Stopping, and ends the turn.
  const bool endsTurn = executor.ExecutingState().Value() == expected;
  if (endsTurn) Forget(executor.StopWaiting(token));
}

}  // namespace Zendrik::Game
