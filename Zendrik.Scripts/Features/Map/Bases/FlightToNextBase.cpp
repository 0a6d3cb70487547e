#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Features/Base/Stages/IFlightToNextBase.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"

namespace Zendrik::Game {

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
    if (GlobalMapSceneRoot* const map = _map.Root()) {
      map->ActivateBuilderCutscene([self = ServiceRef(*this)] {
        if (self) Forget(self->BuilderAnimationEnd());
      });
    } else {
      Engine::Logger::LogError("Root global map is NULL");
    }
    co_await _scene.Unload();
  }

  Awaiter<> BuilderAnimationEnd() {
    const auto isOnMap = [this] { return _machine.StateMachineModel().IsIn<GlobalMapState>(); };
    try {
      if (isOnMap() && !_scene.IsSceneLoaded().Value()) co_await _scene.Load();
    } catch (const Framework::Error&) {
      // The state tries once more, and then leads to the board.
    }
    if (isOnMap()) co_await _machine.SwitchToBuilder();
  }

  BuilderSceneProvider& _scene;
  NextBuilderDescriptionContext& _context;
  ZendrikStateMachine& _machine;
  GlobalMapSceneProvider& _map;
  InputService& _input;
};

const Services<FlightToNextBase> services;

}  // namespace Zendrik::Game
