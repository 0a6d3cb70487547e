#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

bool GenericWidgetStrategyBase::CheckStartExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() != WidgetExecutingState::Executing;
}

bool GenericWidgetStrategyBase::CheckCanStopExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() == WidgetExecutingState::Executing;
}

// Returns the steps that ExecuteShowing does one after the other to show a widget, which is a panel over the HUD: wait
// until the widget is shown, wait until its view or its feature hides it, and let the next widget come.
IWidgetStrategy::Steps GenericWidgetStrategyBase::GetExecutionTasks(BaseWidgetExecutor& executor,
                                                                    CancellationToken token) {
  // Lets the next widget come, if this one is still Executing. If it was interrupted, OnStopExecuting lets the next one
  // come.
  const auto endTurn = [&executor, token] {
    OnEndAction(/*expected=*/WidgetExecutingState::Executing, executor, token);
    return Framework::ToAsync();  // this step takes no time
  };
  return {[this, token] { return UntilShown(token); }, [this, token] { return UntilLeaving(token); }, endTurn};
}

// Called when the widget is interrupted. Waits until it is hidden, and then lets the next widget come. If its Execute
// was cancelled, OnEndAction hides it at once. Otherwise, its view hides it after a few seconds, as usual.
Awaiter<> GenericWidgetStrategyBase::OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) {
  co_await UntilLeaving(token);
  OnEndAction(/*expected=*/WidgetExecutingState::Stopping, executor, token);
}

// Waits until the widget is hidden, or until the animation that hides it has almost ended.
Awaiter<> GenericWidgetStrategyBase::UntilLeaving(CancellationToken token) {
  const Awaiter<> timeForLoading = Engine::Seconds(MaxSecondsWithoutView);
  co_await UntilOrCancelled(
      [&] {
        // Usually, the view hides the widget after a few seconds. If the view couldn't be loaded, nothing would ever
        // hide the widget, so hide it here.
        const bool hasFailedToLoad = timeForLoading.IsCompleted() && !_widget.IsAttached.Value();
        if (hasFailedToLoad) ForceDeactivate();
        return !IsShown() || _widget.AnimationHideAlmostEnded.Value();
      },
      token);
}

// Called when a widget, which is a panel over the HUD, is hidden or almost hidden. Lets the next widget come. This must
// happen only once, but for an interrupted widget, this function is called twice. So each caller says which state the
// widget must have (`expected`), and in any other state, nothing happens.
void GenericWidgetStrategyBase::OnEndAction(WidgetExecutingState expected, BaseWidgetExecutor& executor,
                                            const CancellationToken& token) {
  if (token.IsCancelled()) return executor.DropNone(/*forceDeactivate=*/true);  // hides the widget at once
  const bool isExpected = executor.ExecutingState().Value() == expected;
  if (isExpected) Forget(executor.StopWaiting(token));  // lets the next widget come
}

}  // namespace Zendrik::Game
