#pragma once

#include <optional>
#include <vector>

#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetExecutor.h"

// Runs the widgets of the HUD one at a time, the most urgent first. None starts while a blocking screen shows. One that
// a more urgent widget or the hiding of the HUD interrupts is run again later, from its beginning. One that fails is
// logged and passed over, and an executor that ends takes its runs with it.
namespace Zendrik::Game {

class UIManager;

class WidgetsManager : public Engine::ITickable, public IDisposable {
 public:
  WidgetsManager(UIManager& uiManager, IUIFeedbackContext& uiFeedbackContext);

  // One more run of it. Nothing starts before the next tick.
  void AddWidget(IWidgetExecutor& widgetExecutor);
  // Drops the runs of its class, and puts away the one that is under way.
  void RemoveAllWidgetsByType(IWidgetExecutor& widgetExecutor);

  void Tick() override;
  void Dispose() override;

 private:
  using Widget = ServiceRef<IWidgetExecutor>;

  void UIManagerShowedHandler(bool isShow);
  // Null for an empty queue.
  Widget Head();
  void RestartShowing();
  Awaiter<> ShowQueue();
  // Whether its entry is done with.
  Awaiter<bool> Run(Widget widget);
  void Interrupt();

  IUIFeedbackContext& _uiFeedbackContext;
  std::vector<Widget> _widgetsQueue;
  Widget _activeWidget;
  std::optional<Awaiter<>> _stop;  // of the active one, once it is interrupted
  bool _addedNewWidget = false;
  bool _isExecuting = false;  // there is never more than one loop
  bool _isSuspended = false;  // by the hiding of the HUD, until it shows or a widget is added
  Framework::CancellationSource _cancellationTokenSource;
  Subscription _showed;
};

}  // namespace Zendrik::Game
