#pragma once

#include <optional>
#include <vector>

#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetExecutor.h"

// Shows the widgets one after the other, the most urgent first. (WidgetExecutor.h explains what they are.) No widget
// starts while a blocking screen is shown. A widget is interrupted if a more urgent one comes, or if the HUD is hidden;
// later, it is shown again from its beginning.
namespace Zendrik::Game {

class UIManager;

class WidgetsManager : public Engine::ITickable, public IDisposable {
 public:
  WidgetsManager(UIManager& uiManager, IUIFeedbackContext& uiFeedbackContext);

  // A widget that is added twice is shown twice.
  void AddWidget(IWidgetExecutor& widgetExecutor);
  // If a widget of this class is shown, hides it.
  void RemoveAllWidgetsByType(IWidgetExecutor& widgetExecutor);

  void Tick() override;
  void Dispose() override;

 private:
  using Widget = ServiceRef<IWidgetExecutor>;

  void UIManagerShowedHandler(bool isShow);
  Widget Head();
  void RestartShowing();
  Awaiter<> ShowQueue();
  Awaiter<bool> Run(Widget widget);
  static void HideFailed(const Widget& widget);
  void RemoveOnce(const Widget& widget);
  void Interrupt();

  IUIFeedbackContext& _uiFeedbackContext;
  std::vector<Widget> _widgetsQueue;
  Widget _activeWidget;
  // Has a value while the active widget is being interrupted. This Awaiter ends when the next one may come up.
  std::optional<Awaiter<>> _interruption;
  bool _addedNewWidget = false;
  bool _isExecuting = false;  // true while ShowQueue is running, of which there is never more than one
  bool _isSuspended = false;  // true from when the HUD is hidden until it is shown again or a widget is added
  Framework::CancellationSource _cancellationTokenSource;
  Subscription _hudChanges;
};

}  // namespace Zendrik::Game
