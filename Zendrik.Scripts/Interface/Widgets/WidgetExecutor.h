#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "Zendrik.Scripts/Interface/Views/ViewModel.h"

// A widget is a panel that comes over the HUD for a few seconds. Its feature has one executor for it, and hands that to
// the WidgetsManager whenever the widget is to show:
//
//   struct BiomePanelWidgetExecutor : BaseWidgetExecutor {
//     using Strategy = WidgetGenericExecutorStrategy<BiomePanelViewModel>;
//     BiomePanelWidgetExecutor(IUIFeedbackContext& feedback, BiomePanelViewModel& viewModel)
//         : BaseWidgetExecutor(WidgetPriority::BiomePanel, std::make_unique<Strategy>(feedback, viewModel)) {}
//   };
//
// A cancelled token throws nowhere here: the waits end, and the widget is put away.
namespace Zendrik::Game {

// The most urgent first.
enum class WidgetPriority { PvpNotify, ZombiePower, RaidHeist, BiomePanel, NewLocation };

// AlmostEnded: the run is over, and the view model is still shown.
enum class WidgetExecutingState { None, Executing, Stopping, AlmostEnded };

class BaseWidgetExecutor;

// What a run of one kind of widget consists of. The view model outlives it.
class IWidgetStrategy : public Service {
 public:
  bool IsShown() const { return _viewModel.IsShown().Value(); }
  void ForceDeactivate() { _viewModel.Close(); }

  virtual bool CheckStartExecution(const BaseWidgetExecutor&) const { return true; }
  // Shows the view model and takes the steps. After each, it waits while a blocking screen shows.
  Awaiter<> ExecuteShowing(BaseWidgetExecutor& executor, CancellationToken token);

  virtual bool CheckCanStopExecution(const BaseWidgetExecutor& executor) const = 0;
  virtual Awaiter<> OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) = 0;

 protected:
  // Each is begun when the one before is over.
  using Steps = std::vector<std::function<Awaiter<>()>>;

  IWidgetStrategy(IUIFeedbackContext& uiFeedbackContext, ViewModelBase& viewModel)
      : _uiFeedbackContext(uiFeedbackContext), _viewModel(viewModel) {}

  virtual void ShowViewModel() { _activation = _viewModel.Activate(); }
  virtual Steps GetExecutionTasks(BaseWidgetExecutor& executor, CancellationToken token) = 0;

  // From the next frame on.
  Awaiter<> UntilOrCancelled(std::function<bool()> condition, CancellationToken token);
  // Also ends for a view model that was hidden again at once, and throws what its activation has thrown.
  Awaiter<> UntilShown(CancellationToken token);

 private:
  IUIFeedbackContext& _uiFeedbackContext;
  ViewModelBase& _viewModel;
  std::optional<Awaiter<>> _activation;
};

class BaseWidgetExecutor : public virtual Service {
 public:
  BaseWidgetExecutor(WidgetPriority priority, std::unique_ptr<IWidgetStrategy> widgetStrategy)
      : Priority(priority), _widgetStrategy(std::move(widgetStrategy)) {}

  const WidgetPriority Priority;

  // Both do nothing where the strategy refuses.
  virtual Awaiter<> Execute(CancellationToken token);
  virtual Awaiter<> StopExecuting(CancellationToken token);
  const Property<WidgetExecutingState>& ExecutingState() const { return _widgetState; }

  // For the strategies.
  void DropNone(bool forceDeactivate);
  // Is almost ended until the view model is hidden.
  Awaiter<> StopWaiting(CancellationToken token);

 private:
  Property<WidgetExecutingState> _widgetState;
  std::unique_ptr<IWidgetStrategy> _widgetStrategy;
};
using IWidgetExecutor = BaseWidgetExecutor;

template <class T>
class WidgetStrategy : public IWidgetStrategy {
 public:
  WidgetStrategy(IUIFeedbackContext& uiFeedbackContext, T& viewModel)
      : IWidgetStrategy(uiFeedbackContext, viewModel), ViewModel(viewModel) {}

  T& ViewModel;
};

}  // namespace Zendrik::Game
