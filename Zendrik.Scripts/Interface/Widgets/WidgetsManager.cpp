#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Log.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"

namespace Zendrik::Game {
namespace {

const Services<WidgetsManager> services;

// Returns false if the widget is destroyed.
bool IsOfClass(const ServiceRef<IWidgetExecutor>& widget, const std::type_info& type) {
  const IWidgetExecutor* const executor = widget.Get();
  return executor && typeid(*executor) == type;
}

}  // namespace

WidgetsManager::WidgetsManager(UIManager& uiManager, IUIFeedbackContext& uiFeedbackContext)
    : _uiFeedbackContext(uiFeedbackContext),
      _showed(uiManager.OnShowed.Listen(On<&WidgetsManager::UIManagerShowedHandler>(this))) {}

// Puts a widget into the queue. Tick will show it.
void WidgetsManager::AddWidget(IWidgetExecutor& widgetExecutor) {
  _uiFeedbackContext.OnWidgetEnqueue.Call();

  // Put it behind all widgets that are as urgent or more urgent.
  const auto place = std::ranges::find_if(
      _widgetsQueue, [&](const Widget& queued) { return queued && queued->Priority > widgetExecutor.Priority; });
  _widgetsQueue.emplace(place, widgetExecutor);
  _addedNewWidget = true;
}

// Removes all widgets of this class from the queue. If one of them is shown, hides it.
void WidgetsManager::RemoveAllWidgetsByType(IWidgetExecutor& widgetExecutor) {
  const std::type_info& type = typeid(widgetExecutor);
  std::erase_if(_widgetsQueue, [&](const Widget& queued) { return IsOfClass(queued, type); });

  // If it isn't this widget's turn, its last turn may be over, but it may still be disappearing.
  if (!IsOfClass(_activeWidget, type)) {
    Forget(widgetExecutor.StopExecuting(_cancellationTokenSource.Token()));
    return;
  }

  // Interrupt may take some frames, and the owner of the widget may be destroyed before. So hide the widget at once.
  Interrupt();
  _activeWidget->DropNone(/*forceDeactivate=*/true);
}

WidgetsManager::Widget WidgetsManager::Head() {
  std::erase(_widgetsQueue, Widget());  // removes the widgets that were destroyed
  return _widgetsQueue.empty() ? Widget() : _widgetsQueue.front();
}

// Called in each frame. Starts to show the queue when a widget was added, or lets a more urgent widget interrupt the
// one that is shown.
void WidgetsManager::Tick() {
  const bool isBlocked = _uiFeedbackContext.GlobalWidgetsFlag.Value();
  if (isBlocked || !_addedNewWidget) return;
  _addedNewWidget = false;

  const Widget next = Head();
  if (!next) return;
  const bool isAnyShown = _activeWidget && _activeWidget->ExecutingState().Value() == WidgetExecutingState::Executing;
  const bool isMoreUrgent = isAnyShown && next->Priority < _activeWidget->Priority;
  if (isMoreUrgent) Interrupt();
  RestartShowing();
}

// Called when the HUD was hidden or shown again.
void WidgetsManager::UIManagerShowedHandler(bool isShow) {
  if (!isShow) {
    _isSuspended = true;
    Interrupt();
  } else if (_uiFeedbackContext.GlobalWidgetsFlag.Value() && Head()) {
    _addedNewWidget = true;  // so that Tick goes on as soon as widgets may come up again
  } else {
    RestartShowing();
  }
}

// Ends the turn of the active widget early. Everything that it waits for is cancelled.
void WidgetsManager::Interrupt() {
  if (!_activeWidget || _stop) return;
  std::exchange(_cancellationTokenSource, {}).Cancel();
  _stop = _activeWidget->StopExecuting(_cancellationTokenSource.Token());
}

// Starts to show the widgets of the queue. Does nothing if ShowQueue is already running.
void WidgetsManager::RestartShowing() {
  _isSuspended = false;
  if (_isExecuting) return;
  _isExecuting = true;
  Forget(ShowQueue());
}

// Shows the widgets of the queue one after the other, until none is left or the HUD is hidden.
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
      Engine::Guard([] { throw; });  // logs the error
      if (widget) Engine::Guard([&] { widget->DropNone(/*forceDeactivate=*/true); });
    }
    _activeWidget = {};
    _stop.reset();

    // A widget that was interrupted stays in the queue, and is shown again. RemoveAllWidgetsByType may have removed it.
    const auto entry = std::ranges::find(_widgetsQueue, widget);
    if (isDone && entry != _widgetsQueue.end()) _widgetsQueue.erase(entry);
  }
  _isExecuting = _uiFeedbackContext.WidgetsQueueIsActive = false;
  _uiFeedbackContext.OnWidgetsQueueComplete.Call();
}

// Shows a widget until its turn is over. Returns false if it was interrupted, and so has to be shown again.
Awaiter<bool> WidgetsManager::Run(Widget widget) {
  using enum WidgetExecutingState;
  co_await UntilOver(widget->Execute(_cancellationTokenSource.Token()));
  const bool isDestroyed = !widget;
  if (isDestroyed) co_return true;

  // If nobody has interrupted the widget, its turn should be over now. If its state says otherwise, stop it here.
  const bool wasInterrupted = _stop.has_value();
  if (!wasInterrupted) {
    const WidgetExecutingState state = widget->ExecutingState().Value();
    if (state == None || state == AlmostEnded) co_return true;
    _stop = widget->StopExecuting(_cancellationTokenSource.Token());
    co_await Engine::NextFrame();
  }
  co_await UntilOver(*_stop);
  co_return false;
}

// Removes all widgets. Called at the end of the session.
void WidgetsManager::Dispose() {
  _showed = {};
  _widgetsQueue.clear();
  _cancellationTokenSource.Cancel();

  // ShowQueue sets this to false at its end, but it is stopped before that. The context belongs to the lobby, and so
  // will be used again.
  _uiFeedbackContext.WidgetsQueueIsActive = false;
}

}  // namespace Zendrik::Game
