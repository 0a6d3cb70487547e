/*
 * Keeps the panel at the top of the screen in step with the game's state: each state change after
 * Start either shows or hides it, without animation, until Dispose gives up the subscription.
 */
#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class TopPanelVisibleController : public IStartable, public IDisposable {
 public:
  TopPanelVisibleController(GameStateMachineModel& states, TopPanelUIPresenter& topPanel)
      : _states(states), _topPanel(topPanel) {}

  void Start() override {
    _changed = _states.OnGameStateChange.Listen(Framework::On<&TopPanelVisibleController::OnGameStateChange>(this));
  }
  void Dispose() override { _changed = {}; }

 private:
  void OnGameStateChange(IState*, IState& next) {
    // A state that isn't listed here hides the panel, so a new state that needs it must be added.
    // The previous state isn't compared: going from PathState to InventoryState calls ShowView
    // again.
    const bool hasTopPanel = next.Is<PathState>() || next.Is<BuilderState>() || next.Is<FixingBuilderState>() ||
                             next.Is<CompletedBuilderState>() || next.Is<EquipState>() || next.Is<GlobalMapState>() ||
                             next.Is<InventoryState>();
    if (hasTopPanel) {
      _topPanel.ShowView(/*useAnimation=*/false);
    } else {
      _topPanel.HideView(/*useAnimation=*/false);
    }
  }

  GameStateMachineModel& _states;
  TopPanelUIPresenter& _topPanel;
  // Held from Start to Dispose, because the listener calls back into this object.
  Framework::Subscription _changed;
};

namespace {
const Services<TopPanelVisibleController> services;
}  // namespace

}  // namespace Zendrik::Game
