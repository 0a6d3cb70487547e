#include "Zendrik.Scripts/World/Cameras/ScenarioStateMachine.h"

#include <fmt/format.h>

#include "Zendrik.Scripts/Interface/Blur/BlurBackgroundService.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

// Moves the camera of the current scene in each frame, for instance as the player drags it.
class CameraScenarioController final : public Engine::ILateTickable {
 public:
  CameraScenarioController(GameStateMachineModel& states, PopupManager& popups, BlurBackgroundService& blur,
                           All<ICameraScenarioBlocker> blockers)
      : _states(states), _popups(popups), _blur(blur), _blockers(std::move(blockers)) {}

  void LateTick() override {
    // Only the cameras of bases and of the map have a state machine.
    if (!IsInAny<BuilderState, FixingBuilderState, CompletedBuilderState, RaidState, GlobalMapState>()) return;

    // The camera stands still while something is shown over the scene.
    if (_popups.IsExecutingPopups() || _blur.State().Value() != BlurState::Hidden) return;
    for (const ICameraScenarioBlocker& blocker : _blockers) {
      if (blocker.BlocksCameraScenario()) return;
    }

    auto* const sceneRoot = _states.State()->AnySceneProvider()->AnyRoot();
    const auto* const holder = dynamic_cast<CameraStateMachineHolder*>(sceneRoot);
    if (holder && holder->CameraStateMachine) holder->CameraStateMachine->DoUpdate();  // moves the camera
  }

 private:
  template <class... TStates>
  bool IsInAny() const {
    return (_states.IsIn<TStates>() || ...);
  }

  GameStateMachineModel& _states;
  PopupManager& _popups;
  BlurBackgroundService& _blur;
  All<ICameraScenarioBlocker> _blockers;
};

const Services<CameraScenarioController> services;

void IScenarioStateMachine::ThrowNotRegistered(int id) {
  throw Framework::NotSupportedError(fmt::format("State '{}' not registered", id));
}

}  // namespace Zendrik::Game
