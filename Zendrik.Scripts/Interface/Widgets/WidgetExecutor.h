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

// The most urgent widgets come first.
enum class WidgetPriority { PvpNotify, ZombiePower, RaidHeist, BiomePanel, NewLocation };

// Executing: the widget's turn has begun. Stopping: somebody has interrupted it, and it is being hidden. AlmostEnded:
// its turn is over, but the last of its animation can still be seen.
enum class WidgetExecutingState { None, Executing, Stopping, AlmostEnded };

class BaseWidgetExecutor;

class IWidgetStrategy : public Service {
 public:
  bool IsShown() const { return _viewModel.IsShown().Value(); }
  void ForceDeactivate() { _viewModel.Close(); }

  virtual bool CheckStartExecution(const BaseWidgetExecutor&) const { return true; }
  // Shows the view model, and then calls the functions of GetExecutionTasks, one after the other.
  Awaiter<> ExecuteShowing(BaseWidgetExecutor& executor, CancellationToken token);

  virtual bool CheckCanStopExecution(const BaseWidgetExecutor& executor) const = 0;
  // Called when the widget is interrupted. Ends when the next one may come up.
  virtual Awaiter<> OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) = 0;

 protected:
  // Each function starts a step, such as waiting until the widget is hidden, and is called when the step before it has
  // ended.
  using Steps = std::vector<std::function<Awaiter<>()>>;

  IWidgetStrategy(IUIFeedbackContext& uiFeedbackContext, ViewModelBase& viewModel)
      : _uiFeedbackContext(uiFeedbackContext), _viewModel(viewModel) {}

  virtual void ShowViewModel() { _activation = _viewModel.Activate(); }
  virtual Steps GetExecutionTasks(BaseWidgetExecutor& executor, CancellationToken token) = 0;

  // Waits for at least one frame.
  Awaiter<> UntilOrCancelled(std::function<bool()> condition, CancellationToken token);
  // Also ends if the view model was shown and hidden again meanwhile. Throws the error if it couldn't be shown.
  Awaiter<> UntilShown(CancellationToken token);

 private:
  IUIFeedbackContext& _uiFeedbackContext;
  ViewModelBase& _viewModel;
  std::optional<Awaiter<>> _activation;
};

// When the turn of a widget in the queue comes, the WidgetsManager calls Execute.
class BaseWidgetExecutor : public virtual Service {
 public:
  BaseWidgetExecutor(WidgetPriority priority, std::unique_ptr<IWidgetStrategy> widgetStrategy)
      : Priority(priority), _widgetStrategy(std::move(widgetStrategy)) {}

  const WidgetPriority Priority;

  // Execute and StopExecuting wait until the next widget may come up.
  virtual Awaiter<> Execute(CancellationToken token);
  virtual Awaiter<> StopExecuting(CancellationToken token);
  const Property<WidgetExecutingState>& ExecutingState() const { return _widgetState; }

  // The strategies call DropNone and StopWaiting at the end of a turn.
  void DropNone(bool forceDeactivate);
  Awaiter<> StopWaiting(CancellationToken token);

 private:
  Property<WidgetExecutingState> _widgetState;
  std::unique_ptr<IWidgetStrategy> _widgetStrategy;
};
using IWidgetExecutor = BaseWidgetExecutor;

// The base of strategies for special widgets. For ordinary ones, use the strategy in GenericWidget.h.
template <class T>
class WidgetStrategy : public IWidgetStrategy {
 public:
  WidgetStrategy(IUIFeedbackContext& uiFeedbackContext, T& viewModel)
      : IWidgetStrategy(uiFeedbackContext, viewModel), ViewModel(viewModel) {}

  T& ViewModel;
};

}  // namespace Zendrik::Game
