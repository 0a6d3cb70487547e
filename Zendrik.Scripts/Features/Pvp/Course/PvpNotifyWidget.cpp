#include "Zendrik.Scripts/Features/Pvp/Course/PvpNotifyWidget.h"

namespace Zendrik::Game {
namespace {

const Register<PvpNotifyWidgetUIComponent> classes;
const Services<PvpNotifyWidgetViewModel, PvpNotifyWidgetUIFactory> services;

// The panel stays until somebody hides it. Then another panel can be shown in its place.
class PvpWidgetStrategy : public WidgetStrategy<PvpNotifyWidgetViewModel> {
 public:
  using WidgetStrategy::WidgetStrategy;

  // Whenever the panel is shown, it can be interrupted, for example because the HUD is hidden.
  bool CheckCanStopExecution(const BaseWidgetExecutor& executor) const override {
    return executor.ExecutingState().Value() != WidgetExecutingState::None;
  }
  // Called when the panel is interrupted, for example because the HUD is hidden.
  Awaiter<> OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken) override { return MakeRoom(executor); }

 private:
  Steps GetExecutionTasks(BaseWidgetExecutor& executor, CancellationToken token) override {
    const auto waitUntilShown = [this, token] { return UntilShown(token); };
    const auto waitUntilHidden = [this, token] { return UntilOrCancelled([this] { return !IsShown(); }, token); };
    const auto makeRoom = [&executor] { return MakeRoom(executor); };
    return {waitUntilShown, waitUntilHidden, makeRoom};
  }

  // Hides the panel, so that another one can be shown in its place.
  static Awaiter<> MakeRoom(BaseWidgetExecutor& executor) {
    executor.DropNone(/*forceDeactivate=*/true);
    return Framework::ToAsync();
  }
};

}  // namespace

PvpNotifyWidgetExecutor::PvpNotifyWidgetExecutor(IUIFeedbackContext& feedback, PvpNotifyWidgetViewModel& viewModel)
    : BaseWidgetExecutor(WidgetPriority::PvpNotify, std::make_unique<PvpWidgetStrategy>(feedback, viewModel)) {}

}  // namespace Zendrik::Game
