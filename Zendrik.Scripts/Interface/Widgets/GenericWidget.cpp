#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

bool GenericWidgetStrategyBase::CheckStartExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() != WidgetExecutingState::Executing;
}

bool GenericWidgetStrategyBase::CheckCanStopExecution(const BaseWidgetExecutor& executor) const {
  return executor.ExecutingState().Value() == WidgetExecutingState::Executing;
}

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

Awaiter<> GenericWidgetStrategyBase::UntilLeaving(CancellationToken token) {
  const Awaiter<> patience = Engine::Seconds(MostSecondsWithoutView);
  co_await UntilOrCancelled(
      [&] {
        if (patience.IsCompleted() && !_widget.IsAttached.Value()) ForceDeactivate();
        return !IsShown() || _widget.AnimationHideAlmostEnded.Value();
      },
      token);
}

void GenericWidgetStrategyBase::OnEndAction(WidgetExecutingState expected, BaseWidgetExecutor& executor,
                                            const CancellationToken& token) {
  if (token.IsCancelled()) {
    executor.DropNone(true);
  } else if (executor.ExecutingState().Value() == expected) {
    Forget(executor.StopWaiting(token));
  }
}

}  // namespace Zendrik::Game
