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
  // Opens the map, flies over it to the next base, loads this base, and opens it.
  Awaiter<> Fly() {
    // Remember that the game itself has chosen the next base. The steps below ask LeadsOn whether this still holds.
    // LeadsOn returns false if the player has left the map, or has tapped a base there to go to this one instead.
    _context.SetStoryLineContext();

    // Until the map is open, the player can't press anything.
    _input.SetActiveInput(false);
    try {
      co_await _machine.SwitchToGlobalMap();
    } catch (...) {
      _input.SetActiveInput(true);
      throw;
    }
    _input.SetActiveInput(true);

    // `isLit` becomes true when the flight is over and the marker of the next base is lit. If the player leaves the map
    // during the flight, the marker is only lit when they open the map again. By then, this coroutine may have ended,
    // so `isLit` must not be a local variable.
    const auto isLit = std::make_shared<bool>(false);
    if (GlobalMapSceneRoot* const map = _map.Root()) {
      map->ActivateBuilderCutscene([isLit] { *isLit = true; });
    } else {
      Engine::Logger::LogError("Root global map is NULL");
    }
    Forget(_scene.Unload());  // the finished base
    co_await Engine::Until([&] { return *isLit || !LeadsOn(); });
    constexpr float secondsToLookAtIt = 0.7f;
    co_await Engine::Seconds(secondsToLookAtIt);

    // Load and open the next base, unless the player has left the map or has chosen another base meanwhile.
    try {
      if (LeadsOn() && !_scene.IsSceneLoaded().Value()) co_await _scene.Load();
    } catch (const Framework::Error&) {
      // SwitchToBuilder tries to load the base once more. If this fails too, the player gets to the board.
    }
    if (LeadsOn()) co_await _machine.SwitchToBuilder();
  }

  // Returns whether the game still leads the player to the next base. Returns false if the player has left the map, or
  // has tapped a base to go there instead. After such a tap they are still on the map for a moment, while the screen
  // gets dark.
  bool LeadsOn() const { return _machine.StateMachineModel().IsIn<GlobalMapState>() && !_context.IsManual(); }

  BuilderSceneProvider& _scene;
  NextBuilderDescriptionContext& _context;
  ZendrikStateMachine& _machine;
  GlobalMapSceneProvider& _map;
  InputService& _input;
};

const Services<FlightToNextBase> services;

}  // namespace Zendrik::Game
