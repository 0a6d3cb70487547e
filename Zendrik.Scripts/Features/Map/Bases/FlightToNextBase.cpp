#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Features/Base/Stages/IFlightToNextBase.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"

namespace Zendrik::Game {

// After the player has finished a base, the map shows how the camera flies to the next one, and then this base opens.
class FlightToNextBase final : public IFlightToNextBase, public virtual Service {
 public:
  FlightToNextBase(BuilderSceneProvider& scene, NextBuilderDescriptionContext& context, ZendrikStateMachine& machine,
                   GlobalMapSceneProvider& map, InputService& input)
      : _scene(scene), _context(context), _machine(machine), _map(map), _input(input) {}

  void Begin() override { Forget(Fly()); }

 private:
  // Shows on the map how the camera flies to the next base, and then opens this base. If the player leaves the map or
  // chooses another base meanwhile, MustOpenNextBase returns false, and the next base isn't opened.
  Awaiter<> Fly() {
    _context.SetStoryLineContext();  // the game leads the player to the next base, until they choose another one
    co_await OpenMap();
    const std::shared_ptr<const bool> hasArrived = ShowFlight();
    Forget(_scene.Unload());  // the finished base
    co_await Engine::Until([&] { return *hasArrived || !MustOpenNextBase(); });

    constexpr float secondsToLookAtMarker = 0.7f;  // the marker of the next base has just been lit
    co_await Engine::Seconds(secondsToLookAtMarker);
    co_await LoadNextBase();  // does nothing if the player has gone somewhere else
    if (MustOpenNextBase()) co_await _machine.SwitchToBuilder();
  }

  Awaiter<> OpenMap() {
    _input.SetActiveInput(false);
    try {
      co_await _machine.SwitchToGlobalMap();
    } catch (...) {
      _input.SetActiveInput(true);
      throw;
    }
    _input.SetActiveInput(true);
  }

  Awaiter<> LoadNextBase() {
    try {
      if (MustOpenNextBase() && !_scene.IsSceneLoaded().Value()) co_await _scene.Load();
    } catch (const Framework::Error&) {
      // SwitchToBuilder tries to load the base once more. If this fails too, the player gets to the board.
    }
  }

  // The returned value becomes true at the end of the flight. If the map is missing, it stays false, and `Fly` only
  // waits until the player goes somewhere else.
  std::shared_ptr<const bool> ShowFlight() const {
    const auto hasArrived = std::make_shared<bool>(false);
    if (GlobalMapSceneRoot* const map = _map.Root()) {
      map->ActivateBuilderCutscene([hasArrived] { *hasArrived = true; });
    } else {
      Engine::Logger::LogError("Root global map is NULL");
    }
    return hasArrived;
  }

  // IsManual is true if the player has tapped a base to go there instead.
  bool MustOpenNextBase() const { return _machine.StateMachineModel().IsIn<GlobalMapState>() && !_context.IsManual(); }

  BuilderSceneProvider& _scene;
  NextBuilderDescriptionContext& _context;
  ZendrikStateMachine& _machine;
  GlobalMapSceneProvider& _map;
  InputService& _input;
};

const Services<FlightToNextBase> services;

}  // namespace Zendrik::Game
