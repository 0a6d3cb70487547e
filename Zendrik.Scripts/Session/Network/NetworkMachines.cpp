// Lets the network library work in each frame while the lobby exists. The library itself doesn't know scopes, so each
// of its systems and state machines gets a service here that calls it.

#include "Engine/Frames/Time.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Network/Session/NetworkUpdates.h"
#include "Orvane.Local.Network/SignIn/SignInStateMachine.h"
#include "Orvane.Local.Network/StateMachines/StateLogControllers.h"
#include "Orvane.Tools/StateMachine/StateMachineGroup.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

using Tools::StateMachine::StateMachineModel;

// Watches the network library's host: the part that sends and receives all messages, in a thread of its own. If the
// host reports an error, it is stopped, and another one is started.
struct NetworkHostUpdateSystemWrapper final : IScopeTickableUnpausable<LobbyInstaller> {
  NetworkHostUpdateSystemWrapper(Network::NetworkContext& context, Network::NetworkModel& model,
                                 Network::NetworkComponent& component)
      : System(context, model, component) {}
  void ScopeTick() override { System.Update(Engine::Time::Delta()); }

  Network::NetworkHostUpdateSystem System;
};

// In each frame, passes the messages of the game server on to the client, and notes if the connection has ended.
struct NetworkPeerUpdateSystemWrapper final : IScopeTickableUnpausable<LobbyInstaller> {
  NetworkPeerUpdateSystemWrapper(Network::NetworkModel& model, Network::NetworkComponent& component)
      : System(model.UserPeer, component) {}
  void ScopeTick() override { System.Update(Engine::Time::Delta()); }

  Network::NetworkPeerUpdateSystem System;
};

// Runs a state machine of the network library while the lobby exists.
template <class TState, class... Subjects>
class LobbyMachine : public IScopeStarter<LobbyInstaller>, public IScopeTickableUnpausable<LobbyInstaller> {
 public:
  LobbyMachine(Engine::Scope& lobby, Tools::StateMachine::StateMachineDescription<TState, Subjects...> description,
               StateMachineModel<TState>& model, const Framework::INow& now, Subjects&... subjects)
      : _description(std::move(description)),
        _machine(subjects..., model, _description, _systems, now),
        _closing(lobby.Closing.Listen(Framework::On<&LobbyMachine::OnClosing>(this))) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _machine.Activate();
    return Framework::ToAsync();
  }
  void ScopeTick() override { _systems.Update(Engine::Time::Delta()); }

 private:
  // Otherwise, the state machine would take the end of the connection for a failure.
  void OnClosing() { _machine.Deactivate(); }

  const Tools::StateMachine::StateMachineDescription<TState, Subjects...> _description;
  Tools::SystemCollection _systems;
  Tools::StateMachine::StatMachineGroupController<TState, Subjects...> _machine;
  Framework::Subscription _closing;
};

// Keeps the network library's host running.
struct NetworkStateMachineWrapper final
    : LobbyMachine<Network::HostState, Network::NetworkContext, Network::NetworkModel> {
  NetworkStateMachineWrapper(Engine::Scope& lobby, StateMachineModel<Network::HostState>& state,
                             const Framework::INow& now, Network::NetworkContext& context, Network::NetworkModel& model)
      : LobbyMachine(lobby, Network::CreateNetworkDescription(), state, now, context, model) {}
};

// Signs the player in.
struct NetworkAuthStateMachineWrapper final
    : LobbyMachine<Network::NetworkAuthState, Network::NetworkContext, Network::NetworkAuthModel> {
  NetworkAuthStateMachineWrapper(Engine::Scope& lobby, StateMachineModel<Network::NetworkAuthState>& state,
                                 const Framework::INow& now, Network::NetworkContext& context,
                                 Network::NetworkAuthModel& model)
      : LobbyMachine(lobby, Network::CreateTokenStateMachine(), state, now, context, model) {}
};

// Connects to the game server, and connects again when the connection is lost.
struct NetworkPeerStateMachineWrapper final : LobbyMachine<Network::NetworkPeerState, Network::NetworkContext,
                                                           Network::NetworkPeerModel, const Network::NetworkModel> {
  NetworkPeerStateMachineWrapper(Engine::Scope& lobby, StateMachineModel<Network::NetworkPeerState>& state,
                                 const Framework::INow& now, Network::NetworkContext& context,
                                 Network::NetworkModel& model)
      : LobbyMachine(lobby, Network::CreateUserDescription(), state, now, context, model.UserPeer, model) {}
};

const Services<NetworkHostUpdateSystemWrapper, NetworkPeerUpdateSystemWrapper, StateMachineModel<Network::HostState>,
               StateMachineModel<Network::NetworkAuthState>, StateMachineModel<Network::NetworkPeerState>,
               NetworkStateMachineWrapper, NetworkAuthStateMachineWrapper, NetworkPeerStateMachineWrapper,
               Network::NetworkStatMachineLogController>
    services;

// Logs how the connection to the game server changes.
const Engine::ServiceGroup peerLog("NetworkPeerStatMachineLogController", [](Engine::ScopeBuilder& builder) {
  builder.AddFactory<Network::NetworkPeerStatMachineLogController>([](Engine::Scope& scope) {
    return std::make_unique<Network::NetworkPeerStatMachineLogController>(
        scope.Resolve<Network::NetworkModel>().UserPeer, scope.Resolve<StateMachineModel<Network::NetworkPeerState>>(),
        scope.Resolve<Network::INetworkLogger>());
  });
});

}  // namespace Zendrik::Game
