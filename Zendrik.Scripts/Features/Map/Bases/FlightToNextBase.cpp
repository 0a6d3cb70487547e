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
  Awaiter<> Fly() {
    _context.SetStoryLineContext();
    _input.SetActiveInput(false);
    try {
      co_await _machine.SwitchToGlobalMap();
    } catch (...) {
      _input.SetActiveInput(true);
      throw;
    }
    _input.SetActiveInput(true);
    // This flight's own: a marker that has been left before it was lit calls back when the map is next shown.
    const auto isLit = std::make_shared<bool>(false);
    if (GlobalMapSceneRoot* const map = _map.Root()) {
      map->ActivateBuilderCutscene([isLit] { *isLit = true; });
    } else {
      Engine::Logger::LogError("Root global map is NULL");
    }
    Forget(_scene.Unload());
    co_await Engine::Until([&] { return *isLit || !LeadsOn(); });
    co_await Engine::Seconds(0.7f);  // to look at it
    try {
      if (LeadsOn() && !_scene.IsSceneLoaded().Value()) co_await _scene.Load();
    } catch (const Framework::Error&) {
      // The state tries once more, and then leads to the board.
    }
    if (LeadsOn()) co_await _machine.SwitchToBuilder();
  }

  // A player who has tapped a base goes there instead, and may still be on the map while the screen fades.
  bool LeadsOn() const { return _machine.StateMachineModel().IsIn<GlobalMapState>() && !_context.IsManual(); }

  BuilderSceneProvider& _scene;
  NextBuilderDescriptionContext& _context;
  ZendrikStateMachine& _machine;
  GlobalMapSceneProvider& _map;
  InputService& _input;
};

const Services<FlightToNextBase> services;

}  // namespace Zendrik::Game
