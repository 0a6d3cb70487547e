#pragma once

#include "Orvane.Tools/Awaiting/AwaitComponent.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Network {
class ISocialServiceModel;
class NetworkComponent;
class NetworkModel;
}  // namespace Network

namespace Zendrik::Game {

// Signs the player in and connects; with its scope, the connection ends.
class StartNetworkController final : public IDisposable {
 public:
  StartNetworkController(Network::NetworkModel& model, Network::NetworkComponent& component,
                         Network::ISocialServiceModel& socialServices)
      : _model(model), _component(component), _socialServices(socialServices) {}

  // Completes when the game server has let the player in. It has no time-out: the session layer reports what it can't
  // mend.
  Awaiter<> Start();
  void Dispose() override;

 private:
  Network::NetworkModel& _model;
  Network::NetworkComponent& _component;
  Network::ISocialServiceModel& _socialServices;
  Tools::AwaitComponent _waiter;
};

}  // namespace Zendrik::Game
