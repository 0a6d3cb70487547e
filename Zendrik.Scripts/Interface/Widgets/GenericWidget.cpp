#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

bool GenericWidgetStrategyBase::CheckStartExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() != WidgetExecutingState::Executing;
}

bool GenericWidgetStrategyBase::CheckCanStopExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() == WidgetExecutingState::Executing;
}

// Returns the steps that ExecuteShowing does one after the other to show a widget, which is a panel over the HUD.
IWidgetStrategy::Steps GenericWidgetStrategyBase::GetExecutionTasks(BaseWidgetExecutor& executor,
                                                                    CancellationToken token) {
  // If the widget is still Executing, OnEndAction lets the next one come, while the last moments of this one can still
  // be seen. If it was interrupted, OnStopExecuting does this instead.
  const auto endTurn = [&executor, token] {
    OnEndAction(/*expected=*/WidgetExecutingState::Executing, executor, token);
    return Framework::ToAsync();  // this step takes no time
  };
  return {[this, token] { return UntilShown(token); }, [this, token] { return UntilAlmostHidden(token); }, endTurn};
}

// Called when the widget is interrupted.
Awaiter<> GenericWidgetStrategyBase::OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) {
  co_await UntilAlmostHidden(token);
  OnEndAction(/*expected=*/WidgetExecutingState::Stopping, executor, token);  // lets the next widget come
}

Awaiter<> GenericWidgetStrategyBase::UntilAlmostHidden(CancellationToken token) {
  const Awaiter<> timeForLoading = Engine::Seconds(MaxSecondsWithoutView);
  co_await UntilOrCancelled(
      [&] {
        // Usually, the view hides the widget after a few seconds. If the view couldn't be loaded, nothing would ever
        // hide the widget.
        const bool hasFailedToLoad = timeForLoading.IsCompleted() && !_widget.IsAttached.Value();
        if (hasFailedToLoad) ForceDeactivate();
        return !IsShown() || _widget.AnimationHideAlmostEnded.Value();
      },
      token);
}

// The next widget may come only once, but for an interrupted widget, this function is called twice. So each caller says
// which state the widget must have (`expected`).
void GenericWidgetStrategyBase::OnEndAction(WidgetExecutingState expected, BaseWidgetExecutor& executor,
                                            const CancellationToken& token) {
  if (token.IsCancelled()) return executor.DropNone(/*forceDeactivate=*/true);  // hides the widget at once
  const bool isExpected = executor.ExecutingState().Value() == expected;
  if (isExpected) Forget(executor.StopWaiting(token));  // lets the next widget come
}

}  // namespace Zendrik::Game
