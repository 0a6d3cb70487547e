#include "Zendrik.Scripts/Features/Pvp/Course/PvpNotifyWidget.h"

namespace Zendrik::Game {
namespace {

const Register<PvpNotifyWidgetUIComponent> classes;
const Services<PvpNotifyWidgetViewModel, PvpNotifyWidgetUIFactory> services;

// Says how the panel is shown: it appears, stays until somebody hides it, and then makes room for other panels.
class PvpWidgetStrategy : public WidgetStrategy<PvpNotifyWidgetViewModel> {
 public:
  using WidgetStrategy::WidgetStrategy;

  // The panel can be interrupted whenever it is shown.
  bool CheckCanStopExecution(const BaseWidgetExecutor& executor) const override {
    return executor.ExecutingState().Value() != WidgetExecutingState::None;
  }
  // Called when the panel is interrupted: hides it at once.
  Awaiter<> OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken) override {
    executor.DropNone(/*forceDeactivate=*/true);
    return Framework::ToAsync();
  }

 private:
  // Returns the steps in which the panel is shown. Each begins when the step before has ended. The last step tells the
  // executor that the panel is no longer needed, so that another panel can be shown.
  Steps GetExecutionTasks(BaseWidgetExecutor& executor, CancellationToken token) override {
    const auto waitUntilShown = [this, token] { return UntilShown(token); };
    const auto waitUntilHidden = [this, token] { return UntilOrCancelled([this] { return !IsShown(); }, token); };
    const auto makeRoom = [&executor] {
      executor.DropNone(/*forceDeactivate=*/true);
      return Framework::ToAsync();
    };
    return {waitUntilShown, waitUntilHidden, makeRoom};
  }
};

}  // namespace

PvpNotifyWidgetExecutor::PvpNotifyWidgetExecutor(IUIFeedbackContext& feedback, PvpNotifyWidgetViewModel& viewModel)
    : BaseWidgetExecutor(WidgetPriority::PvpNotify, std::make_unique<PvpWidgetStrategy>(feedback, viewModel)) {}

}  // namespace Zendrik::Game
