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
      _hudChanges(uiManager.OnShowed.Listen(On<&WidgetsManager::UIManagerShowedHandler>(this))) {}

// Widgets are panels that appear over the HUD for a few seconds, one after the other. So each waits in a queue.
void WidgetsManager::AddWidget(IWidgetExecutor& widgetExecutor) {
  _uiFeedbackContext.OnWidgetEnqueue.Call();  // tells those who have to make room for the widget

  // Less urgent widgets have a larger Priority. Entries whose widget was destroyed are null.
  const auto place = std::ranges::find_if(
      _widgetsQueue, [&](const Widget& queued) { return queued && queued->Priority > widgetExecutor.Priority; });
  _widgetsQueue.emplace(place, widgetExecutor);
  _addedNewWidget = true;
}

// Removes the widgets of this class from the queue, and hides the one that is shown.
void WidgetsManager::RemoveAllWidgetsByType(IWidgetExecutor& widgetExecutor) {
  const std::type_info& type = typeid(widgetExecutor);
  std::erase_if(_widgetsQueue, [&](const Widget& queued) { return IsOfClass(queued, type); });

  const bool isOneShown = IsOfClass(_activeWidget, type);
  if (isOneShown) {
    Interrupt();  // ends the widget's turn, but may take some frames to hide it

    // The owner of the widget may be destroyed before that, so DropNone hides it at once.
    _activeWidget->DropNone(/*forceDeactivate=*/true);
  } else {
    // `widgetExecutor` may still be disappearing after its turn, when it isn't the active widget any more.
    Forget(widgetExecutor.StopExecuting(_cancellationTokenSource.Token()));
  }
}

// The first widget of the queue is the most urgent one.
WidgetsManager::Widget WidgetsManager::Head() {
  std::erase(_widgetsQueue, Widget());  // removes the widgets that were destroyed
  return _widgetsQueue.empty() ? Widget() : _widgetsQueue.front();
}

void WidgetsManager::Tick() {
  const bool isBlocked = _uiFeedbackContext.GlobalWidgetsFlag.Value();  // true while a blocking screen is shown
  if (isBlocked || !_addedNewWidget) return;
  _addedNewWidget = false;

  const Widget next = Head();  // the most urgent widget of the queue
  if (!next) return;
  const bool isAnyShown = _activeWidget && _activeWidget->ExecutingState().Value() == WidgetExecutingState::Executing;
  const bool isMoreUrgent = isAnyShown && next->Priority < _activeWidget->Priority;  // the lowest is the most urgent
  if (isMoreUrgent) Interrupt();
  RestartShowing();  // starts ShowQueue, unless it is still running
}

// Widgets lie over the HUD, so they are hidden and shown together with it.
void WidgetsManager::UIManagerShowedHandler(bool isShow) {
  if (!isShow) {
    _isSuspended = true;  // ShowQueue shows no further widget until RestartShowing is called
    Interrupt();
    return;
  }

  const bool isBlocked = _uiFeedbackContext.GlobalWidgetsFlag.Value();  // true while a blocking screen is shown
  const bool mustWidgetsWait = isBlocked && Head();
  if (mustWidgetsWait) {
    // With this flag, Tick calls RestartShowing as soon as the blocking screen is closed.
    _addedNewWidget = true;
  } else {
    RestartShowing();  // shows the queue; if it is empty, only tells those who wait for this (OnWidgetsQueueComplete)
  }
}

// Begins to hide the widget before its time is over.
void WidgetsManager::Interrupt() {
  if (!_activeWidget || _interruption) return;
  std::exchange(_cancellationTokenSource, {}).Cancel();
  _interruption = _activeWidget->StopExecuting(_cancellationTokenSource.Token());
}

void WidgetsManager::RestartShowing() {
  _isSuspended = false;
  if (_isExecuting) return;
  _isExecuting = true;
  Forget(ShowQueue());
}

Awaiter<> WidgetsManager::ShowQueue() {
  while (const Widget widget = Head()) {
    // The HUD is hidden. When it appears again, RestartShowing calls this function again.
    if (_isSuspended) {
      _isExecuting = false;
      co_return;
    }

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

// A widget that was added twice stays in the queue once.
void WidgetsManager::RemoveOnce(const Widget& widget) {
  const auto entry = std::ranges::find(_widgetsQueue, widget);
  if (entry != _widgetsQueue.end()) _widgetsQueue.erase(entry);
}

// Called in a catch block, when a widget has failed.
void WidgetsManager::HideFailed(const Widget& widget) {
  Engine::Guard([] { throw; });  // throws the error again, and Guard logs it
  if (widget) Engine::Guard([&] { widget->DropNone(/*forceDeactivate=*/true); });
}

// Returns true if the widget was interrupted and has to be shown again. ShowQueue then resets _interruption.
Awaiter<bool> WidgetsManager::Run(Widget widget) {
  using enum WidgetExecutingState;
  co_await UntilOver(widget->Execute(_cancellationTokenSource.Token()));  // shows the widget until its turn is over
  const bool isDestroyed = !widget;
  if (isDestroyed) co_return false;

  // If Interrupt was called meanwhile, it has begun to hide the widget.
  if (_interruption) {
    co_await UntilOver(*_interruption);
    co_return true;
  }

  // Usually, the widget is hidden by now, or about to disappear.
  const WidgetExecutingState state = widget->ExecutingState().Value();
  const bool isLeaving = state == None || state == AlmostEnded;
  if (isLeaving) co_return false;

  // Otherwise, Execute has done nothing, which happens if the widget already counts as shown when its turn begins. So
  // hide it, and let ShowQueue show it again.
  _interruption = widget->StopExecuting(_cancellationTokenSource.Token());
  co_await Engine::NextFrame();  // so that ShowQueue doesn't try it again and again within one frame
  co_await UntilOver(*_interruption);
  co_return true;
}

void WidgetsManager::Dispose() {
  _hudChanges = {};
  _widgetsQueue.clear();
  _cancellationTokenSource.Cancel();

  // At the end of the session, ShowQueue is stopped before it sets this to false. The next session uses the same
  // `_uiFeedbackContext`.
  _uiFeedbackContext.WidgetsQueueIsActive = false;
}

}  // namespace Zendrik::Game
