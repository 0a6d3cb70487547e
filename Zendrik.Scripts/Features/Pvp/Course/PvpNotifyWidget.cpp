#include "Zendrik.Scripts/Features/Pvp/Course/PvpNotifyWidget.h"

namespace Zendrik::Game {
namespace {

const Register<PvpNotifyWidgetUIComponent> classes;
const Services<PvpNotifyWidgetViewModel, PvpNotifyWidgetUIFactory> services;

// Says how the panel is shown: it appears, stays until somebody hides it, and then makes room for other panels.
class PvpWidgetStrategy : public WidgetStrategy<PvpNotifyWidgetViewModel> {
 public:
  using WidgetStrategy::WidgetStrategy;

  bool CheckCanStopExecution(const BaseWidgetExecutor& executor) const override {
    return executor.ExecutingState().Value() != WidgetExecutingState::None;
  }
  Awaiter<> OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken) override {
    executor.DropNone(true);
    return Framework::ToAsync();
  }

 private:
  Steps GetExecutionTasks(BaseWidgetExecutor& executor, CancellationToken token) override {
    return {[this, token] { return UntilShown(token); },
            [this, token] { return UntilOrCancelled([this] { return !IsShown(); }, token); },
            [&executor] {
              executor.DropNone(true);
              return Framework::ToAsync();
            }};
  }
};

}  // namespace

PvpNotifyWidgetExecutor::PvpNotifyWidgetExecutor(IUIFeedbackContext& feedback, PvpNotifyWidgetViewModel& viewModel)
    : BaseWidgetExecutor(WidgetPriority::PvpNotify, std::make_unique<PvpWidgetStrategy>(feedback, viewModel)) {}

}  // namespace Zendrik::Game
