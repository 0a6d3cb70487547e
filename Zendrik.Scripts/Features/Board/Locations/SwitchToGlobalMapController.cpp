/*
 * Takes the player from the board to the global map when the map button is clicked. The
 * subscription is held only while PathState is active.
 */
#include "Zendrik.Scripts/Features/Hud/BottomPanel/MapButton.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

class SwitchToGlobalMapController : public IStateActivatable<PathState> {
 public:
  SwitchToGlobalMapController(MapBtnUIPresenter& mapButton, ZendrikStateMachine& states)
      : _mapButton(mapButton), _states(states) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _clicked = _mapButton.OnGlobalMapBtnClickEvent.Listen(On<&SwitchToGlobalMapController::Switch>(this));
    co_return;
  }
  void StateDeactivate() override { _clicked = {}; }

 private:
  // Unlike TryOpenGlobalMap of the new location's widget, this neither checks for a busy board nor
  // requests the landing cutscene.
  void Switch() { Forget(_states.SwitchToGlobalMap()); }

  MapBtnUIPresenter& _mapButton;
  ZendrikStateMachine& _states;
  Subscription _clicked;
};

namespace {
const Services<SwitchToGlobalMapController> services;
}  // namespace

}  // namespace Zendrik::Game
