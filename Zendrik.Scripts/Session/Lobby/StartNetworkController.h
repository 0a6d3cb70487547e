#pragma once

#include "Orvane.Tools/Awaiting/AwaitComponent.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Network {
class ISocialServiceModel;
class NetworkComponent;
class NetworkModel;
}  // namespace Network

namespace Framework {
class Timers;
}

namespace Zendrik::Game {

class ExceptionsModel;

// Signs the player in and connects; with its scope, the connection ends.
class StartNetworkController final : public IDisposable {
 public:
  StartNetworkController(Network::NetworkModel& model, Network::NetworkComponent& component,
                         Network::ISocialServiceModel& socialServices, Framework::Timers& timers,
                         ExceptionsModel& exceptions)
      : _model(model),
        _component(component),
        _socialServices(socialServices),
        _timers(timers),
        _exceptions(exceptions) {}

  // Completes when the game server has let the player in. The session layer goes on trying without end, but somebody
  // who waits for long is told.
  Awaiter<> Start();
  void Dispose() override;

 private:
  Awaiter<> TellWhenLate();

  Network::NetworkModel& _model;
  Network::NetworkComponent& _component;
  Network::ISocialServiceModel& _socialServices;
  Framework::Timers& _timers;
  ExceptionsModel& _exceptions;
  Tools::AwaitComponent _waiter;
  Framework::Tasks _late;
};

}  // namespace Zendrik::Game
