#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

bool GenericWidgetStrategyBase::CheckStartExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() != WidgetExecutingState::Executing;
}

bool GenericWidgetStrategyBase::CheckCanStopExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() == WidgetExecutingState::Executing;
}

// Returns the steps of a widget's turn. ExecuteShowing does them one after the other: wait until the widget is shown,
// wait until its view or its feature hides it, and end its turn.
IWidgetStrategy::Steps GenericWidgetStrategyBase::GetExecutionTasks(BaseWidgetExecutor& executor,
                                                                    CancellationToken token) {
  const auto endTurn = [&executor, token] {
    // Only a widget in the state Executing ends its turn here. For an interrupted one, OnStopExecuting does this.
    OnEndAction(/*expected=*/WidgetExecutingState::Executing, executor, token);
    return Framework::ToAsync();  // this step takes no time
  };
  return {[this, token] { return UntilShown(token); }, [this, token] { return UntilLeaving(token); }, endTurn};
}

// Called when the widget is interrupted. Waits until it is hidden, and then ends its turn.
Awaiter<> GenericWidgetStrategyBase::OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) {
  co_await UntilLeaving(token);
  OnEndAction(/*expected=*/WidgetExecutingState::Stopping, executor, token);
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

// Ends the turn of a widget, which is a panel over the HUD. Does nothing if the widget isn't in the state `expected`:
// Executing at the usual end of a turn, and Stopping when the widget was interrupted. An interrupted widget comes to
// both ends, and must end its turn only once.
void GenericWidgetStrategyBase::OnEndAction(WidgetExecutingState expected, BaseWidgetExecutor& executor,
                                            const CancellationToken& token) {
  if (token.IsCancelled()) return executor.DropNone(/*forceDeactivate=*/true);  // hides the widget at once
  const bool isExpected = executor.ExecutingState().Value() == expected;
  if (isExpected) Forget(executor.StopWaiting(token));  // lets the next widget come
}

}  // namespace Zendrik::Game
