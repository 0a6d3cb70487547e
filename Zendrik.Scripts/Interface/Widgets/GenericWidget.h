#pragma once

#include "Zendrik.Scripts/Interface/Widgets/WidgetExecutor.h"

// The usual widget: its run ends when its view model is hidden, or when its view says that the hide is almost over.
namespace Zendrik::Game {

class IWidgetViewModel : public ViewModelBase {
 public:
  Property<bool> AnimationHideAlmostEnded;

  Awaiter<> Activate() override {
    AnimationHideAlmostEnded.SetValue(false);
    return ViewModelBase::Activate();
  }
  // For an event near the end of the view's hide clip.
  void HideAlmostEnded() { AnimationHideAlmostEnded.SetValue(true); }
};

template <class TModel = Unit>
struct WidgetViewModel : WithModel<IWidgetViewModel, TModel> {
  explicit WidgetViewModel(TModel model) : WidgetViewModel::WithModel(std::forward<TModel>(model)) {}
};
template <>
struct WidgetViewModel<Unit> : IWidgetViewModel {};

class GenericWidgetStrategyBase : public IWidgetStrategy {
 public:
  // Nobody would hide a widget whose view could not be loaded: without one for so long, it is given up.
  static constexpr double MostSecondsWithoutView = 5;

  bool CheckStartExecution(const BaseWidgetExecutor& executor) const override;
  bool CheckCanStopExecution(const BaseWidgetExecutor& executor) const override;
  // Only waits; a strategy that is to hide the widget does so first.
  Awaiter<> OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) override;

 protected:
  GenericWidgetStrategyBase(IUIFeedbackContext& uiFeedbackContext, IWidgetViewModel& viewModel)
      : IWidgetStrategy(uiFeedbackContext, viewModel), _widget(viewModel) {}

  Steps GetExecutionTasks(BaseWidgetExecutor& executor, CancellationToken token) override;

 private:
  Awaiter<> UntilLeaving(CancellationToken token);
  static void OnEndAction(WidgetExecutingState expected, BaseWidgetExecutor& executor, const CancellationToken& token);

  IWidgetViewModel& _widget;
};

template <class T>
class WidgetGenericExecutorStrategy : public GenericWidgetStrategyBase {
 public:
  WidgetGenericExecutorStrategy(IUIFeedbackContext& uiFeedbackContext, T& viewModel)
      : GenericWidgetStrategyBase(uiFeedbackContext, viewModel), ViewModel(viewModel) {}

  T& ViewModel;
};

}  // namespace Zendrik::Game
