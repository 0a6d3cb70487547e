#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

bool GenericWidgetStrategyBase::CheckStartExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() != WidgetExecutingState::Executing;
}

bool GenericWidgetStrategyBase::CheckCanStopExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() == WidgetExecutingState::Executing;
}

// Returns the steps of a widget's turn, which ExecuteShowing calls one after the other: wait until the widget is shown,
// wait until its view or its feature hides it, and end its turn, so that the next widget can come.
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

Awaiter<> GenericWidgetStrategyBase::OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) {
  co_await UntilLeaving(token);
  OnEndAction(WidgetExecutingState::Stopping, executor, token);
}

// Waits until the widget is hidden, or until the animation that hides it has almost ended.
Awaiter<> GenericWidgetStrategyBase::UntilLeaving(CancellationToken token) {
  const Awaiter<> timeForLoading = Engine::Seconds(MaxSecondsWithoutView);
  co_await UntilOrCancelled(
      [&] {
        // Usually, the view hides the widget after a few seconds. If the widget has no view by now, that couldn't be
        // loaded, and nothing would ever hide the widget. So hide it here.
        const bool hasFailedToLoad = timeForLoading.IsCompleted() && !_widget.IsAttached.Value();
        if (hasFailedToLoad) ForceDeactivate();
        return !IsShown() || _widget.AnimationHideAlmostEnded.Value();
      },
      token);
}

// Ends the turn of the widget. If the token was cancelled, also hides the widget at once.
//
// A turn ends either by itself, in the state Executing, or because it was interrupted, in the state Stopping. For each
// of the two, somebody calls this function at the end, and says by `expected` in which state the widget must be. If it
// is in the other one, the other caller will end the turn, so nothing happens here.
void GenericWidgetStrategyBase::OnEndAction(WidgetExecutingState expected, BaseWidgetExecutor& executor,
                                            const CancellationToken& token) {
  if (token.IsCancelled()) {
    executor.DropNone(/*forceDeactivate=*/true);
  } else if (executor.ExecutingState().Value() == expected) {
    Forget(executor.StopWaiting(token));
  }
}

}  // namespace Zendrik::Game
