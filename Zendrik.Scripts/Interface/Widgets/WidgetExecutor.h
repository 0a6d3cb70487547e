#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "Zendrik.Scripts/Interface/Views/ViewModel.h"

// A widget is a panel that appears over the HUD for a few seconds, for example with the name of a new location. It has
// three parts:
//
// - a reactive view model, which shows and hides it,
// - a strategy, which says how it is shown and when its turn is over,
// - an executor, which stands for the widget in the queue. Its feature gives it to the WidgetsManager whenever the
//   widget should appear:
//
//   struct BiomePanelWidgetExecutor : BaseWidgetExecutor {
//     using Strategy = WidgetGenericExecutorStrategy<BiomePanelViewModel>;
//     BiomePanelWidgetExecutor(IUIFeedbackContext& feedback, BiomePanelViewModel& viewModel)
//         : BaseWidgetExecutor(WidgetPriority::BiomePanel, std::make_unique<Strategy>(feedback, viewModel)) {}
//   };
//
// If the CancellationToken of one of these functions is cancelled, no error is thrown: the function stops waiting, and
// the widget is hidden.
namespace Zendrik::Game {

// All widgets, the most urgent first. If several are waiting, the one that is listed first here is shown first.
enum class WidgetPriority { PvpNotify, ZombiePower, RaidHeist, BiomePanel, NewLocation };

// What a widget is doing. None: it isn't shown. Executing: its turn has begun. Stopping: somebody has interrupted it,
// and it is being hidden. AlmostEnded: its turn is over, but the last of its animation can still be seen.
enum class WidgetExecutingState { None, Executing, Stopping, AlmostEnded };

class BaseWidgetExecutor;

// Says how a widget is shown and when its turn is over. The view model must live longer than the strategy.
class IWidgetStrategy : public Service {
 public:
  bool IsShown() const { return _viewModel.IsShown().Value(); }
  void ForceDeactivate() { _viewModel.Close(); }

  // Returns false if the widget can't be shown now.
  virtual bool CheckStartExecution(const BaseWidgetExecutor&) const { return true; }
  // Shows the view model, and then calls the functions of GetExecutionTasks, one after the other. After each of them,
  // waits until no blocking screen is shown any more.
  Awaiter<> ExecuteShowing(BaseWidgetExecutor& executor, CancellationToken token);

  // Returns false if the widget can't be interrupted now.
  virtual bool CheckCanStopExecution(const BaseWidgetExecutor& executor) const = 0;
  // Called when the widget is interrupted. Ends when it is hidden.
  virtual Awaiter<> OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) = 0;

 protected:
  // What has to be done while a widget is shown, such as waiting until it is hidden. Each function starts one of these
  // steps, and is called when the step before it has ended.
  using Steps = std::vector<std::function<Awaiter<>()>>;

  IWidgetStrategy(IUIFeedbackContext& uiFeedbackContext, ViewModelBase& viewModel)
      : _uiFeedbackContext(uiFeedbackContext), _viewModel(viewModel) {}

  virtual void ShowViewModel() { _activation = _viewModel.Activate(); }
  virtual Steps GetExecutionTasks(BaseWidgetExecutor& executor, CancellationToken token) = 0;

  // Waits until the condition is true or the token is cancelled, but at least one frame.
  Awaiter<> UntilOrCancelled(std::function<bool()> condition, CancellationToken token);
  // Waits until the view model is shown. Also ends if it was shown and hidden again meanwhile. Throws the error if it
  // couldn't be shown.
  Awaiter<> UntilShown(CancellationToken token);

 private:
  IUIFeedbackContext& _uiFeedbackContext;
  ViewModelBase& _viewModel;
  std::optional<Awaiter<>> _activation;
};

// A widget in the queue of the WidgetsManager. A widget is a panel that appears over the HUD for a few seconds. When
// its turn comes, the manager calls Execute.
class BaseWidgetExecutor : public virtual Service {
 public:
  BaseWidgetExecutor(WidgetPriority priority, std::unique_ptr<IWidgetStrategy> widgetStrategy)
      : Priority(priority), _widgetStrategy(std::move(widgetStrategy)) {}

  const WidgetPriority Priority;

  // Execute shows the widget, and waits until the next widget may come up. StopExecuting interrupts the widget, and
  // waits until it is hidden. Both do nothing if the widget's strategy says that this isn't possible now.
  virtual Awaiter<> Execute(CancellationToken token);
  virtual Awaiter<> StopExecuting(CancellationToken token);
  const Property<WidgetExecutingState>& ExecutingState() const { return _widgetState; }

  // The strategies call DropNone and StopWaiting at the end of a turn. DropNone sets the state to None, and hides the
  // widget if `forceDeactivate` is true.
  void DropNone(bool forceDeactivate);
  // Called when the widget is almost hidden. Sets its state to AlmostEnded, so that the next widget can come. Sets the
  // state to None when this widget has disappeared.
  Awaiter<> StopWaiting(CancellationToken token);

 private:
  Property<WidgetExecutingState> _widgetState;
  std::unique_ptr<IWidgetStrategy> _widgetStrategy;
};
using IWidgetExecutor = BaseWidgetExecutor;

// The base of strategies for special widgets. A strategy says how a widget is shown and when its turn is over. For
// ordinary widgets, use the one in GenericWidget.h. T is the class of the widget's view model.
template <class T>
class WidgetStrategy : public IWidgetStrategy {
 public:
  WidgetStrategy(IUIFeedbackContext& uiFeedbackContext, T& viewModel)
      : IWidgetStrategy(uiFeedbackContext, viewModel), ViewModel(viewModel) {}

  T& ViewModel;
};

}  // namespace Zendrik::Game
