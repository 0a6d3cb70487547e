#include "Zendrik.Scripts/Interface/Widgets/WidgetExecutor.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

Awaiter<> IWidgetStrategy::ExecuteShowing(BaseWidgetExecutor& executor, CancellationToken token) {
  _activation.reset();
  ShowViewModel();
  for (const auto& step : GetExecutionTasks(executor, token)) {
    co_await step();
    co_await UntilOrCancelled([this] { return !_uiFeedbackContext.GlobalWidgetsFlag.Value(); }, token);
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
  if (isActivated()) _activation->GetResult();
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

Awaiter<> BaseWidgetExecutor::StopWaiting(CancellationToken token) {
  _widgetState.SetValue(WidgetExecutingState::AlmostEnded);
  do {
    co_await Engine::NextFrame();
    // The next run may have begun.
    if (_widgetState.Value() != WidgetExecutingState::AlmostEnded) co_return;
  } while (_widgetStrategy->IsShown() && !token.IsCancelled());
  DropNone(token.IsCancelled());
}

}  // namespace Zendrik::Game
