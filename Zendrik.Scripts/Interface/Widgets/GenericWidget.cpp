#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

bool GenericWidgetStrategyBase::CheckStartExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() != WidgetExecutingState::Executing;
}

bool GenericWidgetStrategyBase::CheckCanStopExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() == WidgetExecutingState::Executing;
}

// A widget's turn: it appears, it is hidden by itself or by its feature, and the next widget may come.
IWidgetStrategy::Steps GenericWidgetStrategyBase::GetExecutionTasks(BaseWidgetExecutor& executor,
                                                                    CancellationToken token) {
  return {
      [this, token] { return UntilShown(token); },
      [this, token] { return UntilLeaving(token); },
      [&executor, token] {
        OnEndAction(WidgetExecutingState::Executing, executor, token);
        return Framework::ToAsync();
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
        const bool hasFailedToLoad = timeForLoading.IsCompleted() && !_widget.IsAttached.Value();
        if (hasFailedToLoad) ForceDeactivate();
        return !IsShown() || _widget.AnimationHideAlmostEnded.Value();
      },
      token);
}

// Ends the turn of the widget. `expected` is the state in which it must be for that: if it is another one, the turn was
// interrupted, and whoever has done that will end it.
void GenericWidgetStrategyBase::OnEndAction(WidgetExecutingState expected, BaseWidgetExecutor& executor,
                                            const CancellationToken& token) {
  if (token.IsCancelled()) {
    executor.DropNone(/*forceDeactivate=*/true);
  } else if (executor.ExecutingState().Value() == expected) {
    Forget(executor.StopWaiting(token));
  }
}

}  // namespace Zendrik::Game
