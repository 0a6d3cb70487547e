#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Log.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"

namespace Zendrik::Game {
namespace {

const Services<WidgetsManager> services;

// Returns true if the widget is of exactly this class. Returns false if the widget is destroyed.
bool IsOfClass(const ServiceRef<IWidgetExecutor>& widget, const std::type_info& type) {
  const IWidgetExecutor* const executor = widget.Get();
  return executor && typeid(*executor) == type;
}

}  // namespace

WidgetsManager::WidgetsManager(UIManager& uiManager, IUIFeedbackContext& uiFeedbackContext)
    : _uiFeedbackContext(uiFeedbackContext),
      _hudChanges(uiManager.OnShowed.Listen(On<&WidgetsManager::UIManagerShowedHandler>(this))) {}

// Puts a widget, which is a panel over the HUD, into the queue. Tick will show it.
void WidgetsManager::AddWidget(IWidgetExecutor& widgetExecutor) {
  _uiFeedbackContext.OnWidgetEnqueue.Call();  // tells those who have to make room for the widget

  // Put the widget in front of the first one that is less urgent. Less urgent widgets have a larger Priority. Entries
  // whose widget was destroyed are null.
  const auto place = std::ranges::find_if(
      _widgetsQueue, [&](const Widget& queued) { return queued && queued->Priority > widgetExecutor.Priority; });
  _widgetsQueue.emplace(place, widgetExecutor);
  _addedNewWidget = true;
}

// Removes all widgets of this widget's class from the queue, and hides the one that is shown. Widgets are panels that
// appear over the HUD for a few seconds.
void WidgetsManager::RemoveAllWidgetsByType(IWidgetExecutor& widgetExecutor) {
  const std::type_info& type = typeid(widgetExecutor);
  std::erase_if(_widgetsQueue, [&](const Widget& queued) { return IsOfClass(queued, type); });

  const bool isOneShown = IsOfClass(_activeWidget, type);
  if (isOneShown) {
    // Interrupt ends the widget's turn, and begins to hide it. This may take some frames, and the widget's owner may be
    // destroyed before that. So DropNone hides the widget at once.
    Interrupt();
    _activeWidget->DropNone(/*forceDeactivate=*/true);
  } else {
    // When a widget begins to disappear, it is no longer the active one, because the next widget may come then. So
    // `widgetExecutor` may still be seen for a moment. StopExecuting hides it, if its strategy allows this.
    Forget(widgetExecutor.StopExecuting(_cancellationTokenSource.Token()));
  }
}

// Returns the most urgent widget, which is the first of the queue. Returns null if the queue is empty.
WidgetsManager::Widget WidgetsManager::Head() {
  std::erase(_widgetsQueue, Widget());  // removes the widgets that were destroyed
  return _widgetsQueue.empty() ? Widget() : _widgetsQueue.front();
}

// Called in each frame. When a widget was added, starts to show the widgets of the queue. If one is already shown, and
// the new one is more urgent, interrupts it.
void WidgetsManager::Tick() {
  const bool isBlocked = _uiFeedbackContext.GlobalWidgetsFlag.Value();  // true while a blocking screen is shown
  if (isBlocked || !_addedNewWidget) return;
  _addedNewWidget = false;

  const Widget next = Head();  // the most urgent widget of the queue
  if (!next) return;
  const bool isAnyShown = _activeWidget && _activeWidget->ExecutingState().Value() == WidgetExecutingState::Executing;
  const bool isMoreUrgent = isAnyShown && next->Priority < _activeWidget->Priority;  // the lowest is the most urgent
  if (isMoreUrgent) Interrupt();
  RestartShowing();
}

// Called when the HUD was hidden or shown again. Widgets lie over the HUD, so they are hidden and shown together with
// it.
void WidgetsManager::UIManagerShowedHandler(bool isShow) {
  if (!isShow) {
    _isSuspended = true;  // ShowQueue shows no further widget until RestartShowing is called
    Interrupt();
    return;
  }

  // The HUD is shown again. But no widget may come up while a blocking screen is shown. So if any widget is in the
  // queue (Head), it has to wait until this screen is closed.
  const bool isBlocked = _uiFeedbackContext.GlobalWidgetsFlag.Value();  // true while a blocking screen is shown
  const bool mustWidgetsWait = isBlocked && Head();
  if (mustWidgetsWait) {
    _addedNewWidget = true;  // Tick sees this as soon as the blocking screen is closed, and shows the queue
  } else {
    RestartShowing();  // if no widget is waiting, this only reports that the queue is empty
  }
}

// Begins to hide the widget that is shown now, before its time is over. Everything that the widget waits for is
// cancelled.
void WidgetsManager::Interrupt() {
  if (!_activeWidget || _interruption) return;
  std::exchange(_cancellationTokenSource, {}).Cancel();
  _interruption = _activeWidget->StopExecuting(_cancellationTokenSource.Token());
}

// Starts to show the widgets of the queue. Does nothing if ShowQueue is already running.
void WidgetsManager::RestartShowing() {
  _isSuspended = false;
  if (_isExecuting) return;
  _isExecuting = true;
  Forget(ShowQueue());
}

// Shows the widgets of the queue, which are panels over the HUD, one after the other. Ends when none is left or the HUD
// is hidden.
Awaiter<> WidgetsManager::ShowQueue() {
  while (const Widget widget = Head()) {
    // While the HUD is hidden, no widget is shown. When the HUD appears again, RestartShowing calls this function
    // again.
    if (_isSuspended) {
      _isExecuting = false;
      co_return;
    }

    // Show the widget, and wait until the next one may come.
    _uiFeedbackContext.WidgetsQueueIsActive = true;
    _activeWidget = widget;
    bool wasInterrupted = false;
    try {
      wasInterrupted = co_await Run(widget);
    } catch (...) {
      HideFailed(widget);
    }
    _activeWidget = {};
    _interruption.reset();

    // An interrupted widget stays in the queue, and is shown again later.
    if (!wasInterrupted) RemoveOnce(widget);
  }

  // The queue is empty.
  _uiFeedbackContext.WidgetsQueueIsActive = false;
  _isExecuting = false;
  _uiFeedbackContext.OnWidgetsQueueComplete.Call();
}

// Removes the first entry of this widget from the queue. A widget that was added twice stays in the queue once. Does
// nothing if RemoveAllWidgetsByType has already removed the widget.
void WidgetsManager::RemoveOnce(const Widget& widget) {
  const auto entry = std::ranges::find(_widgetsQueue, widget);
  if (entry != _widgetsQueue.end()) _widgetsQueue.erase(entry);
}

// Called in a catch block, when a widget has failed. Logs the error, and hides the widget.
void WidgetsManager::HideFailed(const Widget& widget) {
  Engine::Guard([] { throw; });  // throws the error again, and Guard logs it
  if (widget) Engine::Guard([&] { widget->DropNone(/*forceDeactivate=*/true); });
}

// Shows a widget, which is a panel over the HUD, and waits until the next one may come. Returns true if the widget was
// interrupted and has to be shown again.
Awaiter<bool> WidgetsManager::Run(Widget widget) {
  using enum WidgetExecutingState;
  co_await UntilOver(widget->Execute(_cancellationTokenSource.Token()));
  const bool isDestroyed = !widget;
  if (isDestroyed) co_return false;

  // If Interrupt was called meanwhile, it has begun to hide the widget, and has set `_interruption`. Wait until the
  // widget is hidden.
  if (_interruption) {
    co_await UntilOver(*_interruption);
    co_return true;
  }

  // Nobody has interrupted the widget. Usually, it is hidden by now, or about to disappear.
  const WidgetExecutingState state = widget->ExecutingState().Value();
  const bool isLeaving = state == None || state == AlmostEnded;
  if (isLeaving) co_return false;

  // The widget still counts as shown, although Execute has ended. This happens if Execute did nothing, because the
  // widget was still shown from an earlier turn. So hide it first, and let ShowQueue show it again.
  _interruption = widget->StopExecuting(_cancellationTokenSource.Token());
  co_await Engine::NextFrame();  // so that ShowQueue doesn't try it again and again within one frame
  co_await UntilOver(*_interruption);
  co_return true;
}

// Called at the end of the session. Removes all widgets, and stops listening to the HUD.
void WidgetsManager::Dispose() {
  _hudChanges = {};
  _widgetsQueue.clear();
  _cancellationTokenSource.Cancel();

  // ShowQueue sets this to false when the queue is empty. But at the end of the session, ShowQueue is stopped before
  // that. The next session uses the same `_uiFeedbackContext`, so set it to false here.
  _uiFeedbackContext.WidgetsQueueIsActive = false;
}

}  // namespace Zendrik::Game
