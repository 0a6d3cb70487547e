#pragma once

#include "Zendrik.Scripts/Interface/Widgets/WidgetExecutor.h"

// Widgets are panels that appear over the HUD for a few seconds, one after the other. This file has the usual kind of
// widget. The turn of such a widget is over when the widget is hidden, or a moment earlier, when the animation that
// hides it has almost ended.
namespace Zendrik::Game {

class IWidgetViewModel : public ViewModelBase {
 public:
  Property<bool> AnimationHideAlmostEnded;

  Awaiter<> Activate() override {
    AnimationHideAlmostEnded.SetValue(false);
    return ViewModelBase::Activate();
  }
  // The view calls this near the end of the animation that hides it.
  void HideAlmostEnded() { AnimationHideAlmostEnded.SetValue(true); }
};

// TModel is the class of the data that the widget shows.
template <class TModel = Unit>
struct WidgetViewModel : WithModel<IWidgetViewModel, TModel> {
  explicit WidgetViewModel(TModel model) : WidgetViewModel::WithModel(std::forward<TModel>(model)) {}
};
template <>
struct WidgetViewModel<Unit> : IWidgetViewModel {};

// The usual way to show a widget, which is a panel over the HUD.
class GenericWidgetStrategyBase : public IWidgetStrategy {
 public:
  // If the view of a widget can't be loaded, nothing would ever hide the widget. So it is hidden if it has no view
  // after this time.
  static constexpr double MaxSecondsWithoutView = 5;

  bool CheckStartExecution(const BaseWidgetExecutor& executor) const override;
  bool CheckCanStopExecution(const BaseWidgetExecutor& executor) const override;
  // Waits until the widget is almost hidden, but doesn't hide it. A derived class can hide the widget before it calls
  // this function.
  Awaiter<> OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) override;

 protected:
  GenericWidgetStrategyBase(IUIFeedbackContext& uiFeedbackContext, IWidgetViewModel& viewModel)
      : IWidgetStrategy(uiFeedbackContext, viewModel), _widget(viewModel) {}

  Steps GetExecutionTasks(BaseWidgetExecutor& executor, CancellationToken token) override;

 private:
  Awaiter<> UntilAlmostHidden(CancellationToken token);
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
