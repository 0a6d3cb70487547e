#pragma once

#include "Orvane.Tools/Awaiting/AwaitComponent.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Network {
class ISocialServiceModel;
class NetworkComponent;
class NetworkModel;
}  // namespace Network

namespace Zendrik::Game {

// Signs the player in and connects to the game server.
class StartNetworkController final : public IDisposable {
 public:
  StartNetworkController(Network::NetworkModel& model, Network::NetworkComponent& component,
                         Network::ISocialServiceModel& socialServices)
      : _model(model), _component(component), _socialServices(socialServices) {}

  // Waits until the game server has let the player in, however long this takes. The network library reports failures to
  // the NetworkErrorsModel.
  Awaiter<> Start();
  void Dispose() override;

 private:
  Network::NetworkModel& _model;
  Network::NetworkComponent& _component;
  Network::ISocialServiceModel& _socialServices;
  Tools::AwaitComponent _waiter;
};

}  // namespace Zendrik::Game
