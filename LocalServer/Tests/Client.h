/*
 * Puts together a network client that finds its server on the loopback address, with a scripted
 * social network and a clock that the test drives. Each call of Frame updates host and peer,
 * advances the clock, fires the timers and lets the state machines for sign-in, host and peer take
 * a step. The machines share one context and work on models that belong to the client, which is
 * how one learns what another has reached. Construction activates everything, so a test just has
 * to call Frame until the state it waits for is there.
 */
#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Web/EngineHttpTransport.h"
#include "Orvane.Local.Network/Commands/NetworkCommandController.h"
#include "Orvane.Local.Network/Options/NetworkOptions.h"
#include "Orvane.Local.Network/Session/NetworkUpdates.h"
#include "Orvane.Local.Network/SignIn/SignInStateMachine.h"
#include "Orvane.Local.Network/StateMachines/StateLogControllers.h"
#include "Orvane.Local.Network/Tests/TestLog.h"
#include "Orvane.Tools/StateMachine/StateMachineRunners.h"

// A client as the game runs it.
namespace LocalServer {

// A social network that answers at once.
class SocialService final : public Network::ISocialServiceModel {
 public:
  using Authorization = Tools::Property<std::optional<Network::SocialAuthorization>>;

  const std::vector<Network::SocialType>& AvailableSocials() const override { return _available; }
  const Tools::Property<Network::SocialServiceState>& State() const override { return _state; }
  void SetState(Network::SocialServiceState state) override { _state.SetValue(state); }
  // The authorization is set before the state, so whoever reacts to Success finds it in place.
  // Without an Account the attempt ends in Error, and an earlier authorization stays as it was.
  void LogIn(Network::SocialType type) override {
    if (Account) SetAuthorization(type, Network::SocialAuthorization{"friend", *Account});
    SetState(Account ? Network::SocialServiceState::Success : Network::SocialServiceState::Error);
  }
  // The first question about a type creates its empty property. The reference stays valid when
  // others are added, as a map does not move its entries.
  const Authorization& GetAuthorization(Network::SocialType type) override { return _authorizations[type]; }
  void SetAuthorization(Network::SocialType type, std::optional<Network::SocialAuthorization> authorization) override {
    _authorizations[type].SetValue(std::move(authorization));
  }

  std::optional<Framework::Http::AuthorizationInfo> Account;

 private:
  std::vector<Network::SocialType> _available{Network::SocialType::Facebook};
  Tools::Property<Network::SocialServiceState> _state;
  std::map<Network::SocialType, Authorization> _authorizations;
};

struct LoopbackDns final : Network::IDns {
  Framework::AddressFamily Family = Framework::AddressFamily::IPv4;
  std::optional<Framework::IpAddress> Other = std::nullopt;  // another address of each host, which is preferred

  Framework::Awaiter<Network::HostAddresses> GetHostAddresses(std::string) override {
    std::vector<Framework::IpAddress> addresses{Framework::IpAddress::Loopback(Family)};
    if (Other) addresses.insert(Family == Framework::AddressFamily::IPv6 ? addresses.begin() : addresses.end(), *Other);
    return Framework::ToAsync(Network::HostAddresses(Framework::Right(std::move(addresses))));
  }
};

// The real time, and what a test adds to it.
class LateNow final : public Framework::INow {
 public:
  double Get() const override { return _real.Get() + Late; }
  // In milliseconds: 60'000 puts the clock one minute ahead from the next Get on.
  double Late = 0;

 private:
  Framework::RealNow _real;
};

// One run of the client. Its frames last 100 ms by its own clock, so that no pause between two attempts is long.
struct Client {
  // The controller gets all subjects, but the system just the last one: for Host that is Model,
  // and for Peer the whole NetworkModel instead of UserPeer. Description and Model must stay above
  // System and Controller, which are built from them.
  template <class TState, class... Subjects>
  struct Machine {
    Machine(Tools::StateMachine::StateMachineDescription<TState, Subjects...> description, const Framework::INow& now,
            Subjects&... subjects)
        : Description(std::move(description)),
          System(Model, Description, std::get<sizeof...(Subjects) - 1>(std::tie(subjects...)), now),
          Controller(subjects..., Model, Description) {
      Controller.Activate();
    }
    ~Machine() { Controller.Deactivate(); }

    TState State() const { return Model.State().Value(); }

    Tools::StateMachine::StateMachineDescription<TState, Subjects...> Description;
    Tools::StateMachine::StateMachineModel<TState> Model;
    Tools::StateMachine::StateMachineSystem<TState, Subjects...> System;
    Tools::StateMachine::StateMachineController<TState, Subjects...> Controller;
  };

  // The machines are already active when the body runs, because their own constructors see to
  // that. The last part of the folder's path goes into Auth, so clients in differently named
  // folders differ there too.
  Client(const std::filesystem::path& folder, std::string url, Engine::WebRequests& web, std::string deeplinkToken = {})
      : Transport(web, std::chrono::seconds(5)),
        Storage(Engine::Files(folder)),
        Settings{std::move(url)},
        Auth("auth_key", folder.filename(), Attempts, Log, std::move(deeplinkToken)) {
    Controller.Activate();
    HostLog.Activate();
    PeerLog.Activate();
  }
  // Runs before the members are destroyed, so the model is disposed of while the component and the
  // machines still exist.
  ~Client() { Model.Dispose(); }

  // The clock moves before the timers and machines run, so they see the new time within the same
  // frame; ten frames are one second to them. The player's choice comes last, so the machines'
  // updates meet it in the next frame.
  void Frame() {
    HostUpdate.Update(0);
    PeerUpdate.Update(0);
    Now.Set(static_cast<std::int64_t>(Now.Get()) + 100);
    Timers.Update();
    SignIn.System.Update(0);
    Host.System.Update(0);
    Peer.System.Update(0);
    // The player takes the first way to sign in that works.
    if (Selector.IsEnabled().Value()) {
      Selector.SetSelected(Social.Account ? Network::SocialType::Facebook : Network::SocialType::Guest);
    }
  }
  bool IsConnected() const { return Model.UserPeer.IsConnected().Value(); }
  auto UserPeer() const { return Component.TryGetPeer(Network::NetworkSource::User); }

  static constexpr int Attempts = 3;

  // Members are built from top to bottom, many of them from earlier ones, so a new member has to
  // stand below whatever it uses. Now is moved by Frame and drives the timers and machines,
  // whereas the component below works with real time, shifted by Late in AnswersNow.
  Framework::SetNow Now;
  LateNow AnswersNow;
  Framework::RealNow HostNow;
  Framework::Timers Timers{Now};
  Network::TestLog Log;
  Engine::EngineHttpTransport Transport;
  Framework::Http::HttpProtocol Accounts{Transport};
  Network::FileSystemStorage Storage;
  Network::NetworkSettings Settings;
  SocialService Social;
  Network::AuthorizationSelectorModel Selector{Social};
  Network::NetworkErrorsModel Errors{Log};
  LoopbackDns Names;
  Network::DnsModel Dns{Names, Timers, Errors};
  Network::NetworkContext Context{Timers, Log, Settings, Dns, Errors, Accounts, Storage, Selector, Social};

  Network::NetworkAuthModel Auth;
  Network::NetworkOptions Options;
  Network::NetworkModel Model{Auth, Options, Log};
  Network::ConnectionParams Params;
  Network::NetworkComponent Component{Network::CreateHostFactory(Params, HostNow), AnswersNow, Log};
  Network::NetworkCommandController Controller{Context, Model, Component};
  Network::NetworkHostUpdateSystem HostUpdate{Context, Model, Component};
  Network::NetworkPeerUpdateSystem PeerUpdate{Model.UserPeer, Component};

  Machine<Network::NetworkAuthState, Network::NetworkContext, Network::NetworkAuthModel> SignIn{
      Network::CreateTokenStateMachine(), Now, Context, Auth};
  Machine<Network::HostState, Network::NetworkContext, Network::NetworkModel> Host{Network::CreateNetworkDescription(),
                                                                                   Now, Context, Model};
  Machine<Network::NetworkPeerState, Network::NetworkContext, Network::NetworkPeerModel, const Network::NetworkModel>
      Peer{Network::CreateUserDescription(), Now, Context, Model.UserPeer, Model};
  Network::NetworkStatMachineLogController HostLog{Host.Model, Log};
  Network::NetworkPeerStatMachineLogController PeerLog{Model.UserPeer, Peer.Model, Log};
};

}  // namespace LocalServer
