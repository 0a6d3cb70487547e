#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Log.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"

namespace Zendrik::Game {
namespace {

const Services<WidgetsManager> services;

bool IsOfClass(const ServiceRef<IWidgetExecutor>& widget, const std::type_info& type) {
  const IWidgetExecutor* const executor = widget.Get();
  return executor && typeid(*executor) == type;
}

}  // namespace

WidgetsManager::WidgetsManager(UIManager& uiManager, IUIFeedbackContext& uiFeedbackContext)
    : _uiFeedbackContext(uiFeedbackContext),
      _showed(uiManager.OnShowed.Listen(On<&WidgetsManager::UIManagerShowedHandler>(this))) {}

void WidgetsManager::AddWidget(IWidgetExecutor& widgetExecutor) {
  _uiFeedbackContext.OnWidgetEnqueue.Call();
  const auto place = std::ranges::find_if(
      _widgetsQueue, [&](const Widget& queued) { return queued && queued->Priority > widgetExecutor.Priority; });
  _widgetsQueue.emplace(place, widgetExecutor);
  _addedNewWidget = true;
}

void WidgetsManager::RemoveAllWidgetsByType(IWidgetExecutor& widgetExecutor) {
  const std::type_info& type = typeid(widgetExecutor);
  std::erase_if(_widgetsQueue, [&](const Widget& queued) { return IsOfClass(queued, type); });
  if (!IsOfClass(_activeWidget, type)) return Forget(widgetExecutor.StopExecuting(_cancellationTokenSource.Token()));
  Interrupt();
  // Now, for its owner may not live to see the next frame.
  _activeWidget->DropNone(true);
}

WidgetsManager::Widget WidgetsManager::Head() {
  std::erase(_widgetsQueue, Widget());
  return _widgetsQueue.empty() ? Widget() : _widgetsQueue.front();
}

void WidgetsManager::Tick() {
  if (_uiFeedbackContext.GlobalWidgetsFlag.Value() || !std::exchange(_addedNewWidget, false)) return;
  const Widget head = Head();
  if (!head) return;
  if (_activeWidget && _activeWidget->ExecutingState().Value() == WidgetExecutingState::Executing &&
      head->Priority < _activeWidget->Priority) {
    Interrupt();
  }
  RestartShowing();
}

void WidgetsManager::UIManagerShowedHandler(bool isShow) {
  if (!isShow) {
    _isSuspended = true;
    Interrupt();
  } else if (_uiFeedbackContext.GlobalWidgetsFlag.Value() && Head()) {
    _addedNewWidget = true;
  } else {
    RestartShowing();
  }
}

void WidgetsManager::Interrupt() {
  if (!_activeWidget || _stop) return;
  std::exchange(_cancellationTokenSource, {}).Cancel();
  _stop = _activeWidget->StopExecuting(_cancellationTokenSource.Token());
}

void WidgetsManager::RestartShowing() {
  _isSuspended = false;
  if (!std::exchange(_isExecuting, true)) Forget(ShowQueue());
}

Awaiter<> WidgetsManager::ShowQueue() {
  while (const Widget widget = Head()) {
    if (_isSuspended) {
      _isExecuting = false;
      co_return;
    }
    _uiFeedbackContext.WidgetsQueueIsActive = true;
    _activeWidget = widget;
    bool isDone = true;
    try {
      isDone = co_await Run(widget);
    } catch (...) {
      Engine::Guard([] { throw; });
      if (widget) Engine::Guard([&] { widget->DropNone(true); });
    }
    _activeWidget = {};
    _stop.reset();
    const auto entry = std::ranges::find(_widgetsQueue, widget);
    if (isDone && entry != _widgetsQueue.end()) _widgetsQueue.erase(entry);
  }
  _isExecuting = _uiFeedbackContext.WidgetsQueueIsActive = false;
  _uiFeedbackContext.OnWidgetsQueueComplete.Call();
}

Awaiter<bool> WidgetsManager::Run(Widget widget) {
  using enum WidgetExecutingState;
  co_await UntilOver(widget->Execute(_cancellationTokenSource.Token()));
  if (!widget) co_return true;
  if (!_stop) {
    const WidgetExecutingState state = widget->ExecutingState().Value();
    if (state == None || state == AlmostEnded) co_return true;
    _stop = widget->StopExecuting(_cancellationTokenSource.Token());
    co_await Engine::NextFrame();
  }
  co_await UntilOver(*_stop);
  co_return false;
}

void WidgetsManager::Dispose() {
  _showed = {};
  _widgetsQueue.clear();
  _cancellationTokenSource.Cancel();
  // The context is the lobby's, and the loop does not live to say so.
  _uiFeedbackContext.WidgetsQueueIsActive = false;
}

}  // namespace Zendrik::Game
