// The session layer's updates and state machines, as ticks of the lobby.

#include "Engine/Frames/Time.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Network/Session/NetworkUpdates.h"
#include "Orvane.Local.Network/SignIn/SignInStateMachine.h"
#include "Orvane.Local.Network/StateMachines/StateLogControllers.h"
#include "Orvane.Tools/StateMachine/StateMachineGroup.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

using Tools::StateMachine::StateMachineModel;

struct NetworkHostUpdateSystemWrapper final : IScopeTickableUnpausable<LobbyInstaller> {
  NetworkHostUpdateSystemWrapper(Network::NetworkContext& context, Network::NetworkModel& model,
                                 Network::NetworkComponent& component)
      : System(context, model, component) {}
  void ScopeTick() override { System.Update(Engine::Time::Delta()); }

  Network::NetworkHostUpdateSystem System;
};

struct NetworkPeerUpdateSystemWrapper final : IScopeTickableUnpausable<LobbyInstaller> {
  NetworkPeerUpdateSystemWrapper(Network::NetworkModel& model, Network::NetworkComponent& component)
      : System(model.UserPeer, component) {}
  void ScopeTick() override { System.Update(Engine::Time::Delta()); }

  Network::NetworkPeerUpdateSystem System;
};

// Runs one machine from the lobby's start to its end.
template <class TState, class... Subjects>
class LobbyMachine : public IScopeStarter<LobbyInstaller>,
                     public IScopeTickableUnpausable<LobbyInstaller>,
                     public IDisposable {
 public:
  LobbyMachine(Tools::StateMachine::StateMachineDescription<TState, Subjects...> description,
               StateMachineModel<TState>& model, const Framework::INow& now, Subjects&... subjects)
      : _description(std::move(description)), _machine(subjects..., model, _description, _systems, now) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _machine.Activate();
    return Framework::ToAsync();
  }
  void ScopeTick() override { _systems.Update(Engine::Time::Delta()); }
  void Dispose() override { _machine.Deactivate(); }

 private:
  const Tools::StateMachine::StateMachineDescription<TState, Subjects...> _description;
  Tools::SystemCollection _systems;
  Tools::StateMachine::StatMachineGroupController<TState, Subjects...> _machine;
};

struct NetworkStateMachineWrapper final
    : LobbyMachine<Network::HostState, Network::NetworkContext, Network::NetworkModel> {
  NetworkStateMachineWrapper(StateMachineModel<Network::HostState>& state, const Framework::INow& now,
                             Network::NetworkContext& context, Network::NetworkModel& model)
      : LobbyMachine(Network::CreateNetworkDescription(), state, now, context, model) {}
};

struct NetworkAuthStateMachineWrapper final
    : LobbyMachine<Network::NetworkAuthState, Network::NetworkContext, Network::NetworkAuthModel> {
  NetworkAuthStateMachineWrapper(StateMachineModel<Network::NetworkAuthState>& state, const Framework::INow& now,
                                 Network::NetworkContext& context, Network::NetworkAuthModel& model)
      : LobbyMachine(Network::CreateTokenStateMachine(), state, now, context, model) {}
};

struct NetworkPeerStateMachineWrapper final : LobbyMachine<Network::NetworkPeerState, Network::NetworkContext,
                                                           Network::NetworkPeerModel, const Network::NetworkModel> {
  NetworkPeerStateMachineWrapper(StateMachineModel<Network::NetworkPeerState>& state, const Framework::INow& now,
                                 Network::NetworkContext& context, Network::NetworkModel& model)
      : LobbyMachine(Network::CreateUserDescription(), state, now, context, model.UserPeer, model) {}
};

const Services<NetworkHostUpdateSystemWrapper, NetworkPeerUpdateSystemWrapper, StateMachineModel<Network::HostState>,
               StateMachineModel<Network::NetworkAuthState>, StateMachineModel<Network::NetworkPeerState>,
               NetworkStateMachineWrapper, NetworkAuthStateMachineWrapper, NetworkPeerStateMachineWrapper,
               Network::NetworkStatMachineLogController>
    services;

const Engine::ServiceGroup peerLog("NetworkPeerStatMachineLogController", [](Engine::ScopeBuilder& builder) {
  builder.AddFactory<Network::NetworkPeerStatMachineLogController>([](Engine::Scope& scope) {
    return std::make_unique<Network::NetworkPeerStatMachineLogController>(
        scope.Resolve<Network::NetworkModel>().UserPeer, scope.Resolve<StateMachineModel<Network::NetworkPeerState>>(),
        scope.Resolve<Network::INetworkLogger>());
  });
});

}  // namespace Zendrik::Game
