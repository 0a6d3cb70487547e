#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

// While the game goes from one state to another, for example from the board to the base, the counters of energy,
// supplies and so on keep the values that they show.
class CurrencyHoldController {
 public:
  CurrencyHoldController(const GameStateMachineModel& states, IUIFeedbackContext& feedback)
      : _changed(states.Flag.Changed.Listen(Framework::On<&CurrencyHoldController::OnChanged>(this))) {
    feedback.GlobalCurrencyFlag.AddUniqueFlag(_isSwitching);
  }

 private:
  void OnChanged(bool, bool isSwitching) { _isSwitching.SetValue(isSwitching); }

  Shared::SetFlag _isSwitching{false};
  Framework::Subscription _changed;
};

const Services<CurrencyHoldController> services;

}  // namespace Zendrik::Game
