#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <thread>
#include <vector>

#include "LocalServer/GameServer.h"
#include "Orvane.Framework/Network.Client/EnetHost.h"
#include "Orvane.Local.Network/Commands/NetworkCommandController.h"
#include "Orvane.Local.Network/Session/NetworkUpdates.h"
#include "Orvane.Local.Network/StateMachines/SessionStateMachines.h"
#include "Orvane.Local.Network/Tests/TestLog.h"
#include "Orvane.Tools/StateMachine/StateMachineRunners.h"

namespace LocalServer {

inline const std::string Player = "ann";
inline const std::string Token = "secret-7f3a";

// The clock of what has to be answered in time; a test may let time pass at once.
class LateNow final : public Framework::INow {
 public:
  double Get() const override { return _real.Get() + Late; }
  double Late = 0;

 private:
  Framework::RealNow _real;
};

// A client's session with a game server, as the game runs it. The pauses between its attempts are counted in frames of
// 16 ms, however short those are.
class ClientSession {
 public:
  ClientSession(Framework::AddressFamily family, GameServer& server)
      : _server(server),
        _address(Framework::IpAddress::Loopback(family)),
        _hostStates(Context, Model, HostState, _hostDescription),
        _peerStates(Context, Model.UserPeer, Model, PeerState, _peerDescription) {
    _controller.Activate();
    _hostStates.Activate();
    _peerStates.Activate();
    Model.Uid = Player;
  }
  ~ClientSession() {
    Model.Dispose();
    _hostStates.Deactivate();
    _peerStates.Deactivate();
  }

  void Frame() {
    _server.Serve();
    _hostUpdate.Update(0);
    _peerUpdate.Update(0);
    _frames.Set(static_cast<std::int64_t>(_frames.Get()) + 16);
    _timers.Update();
    _hostMachine.Update(0);
    _peerMachine.Update(0);
    std::this_thread::sleep_for(std::chrono::microseconds(50));
  }
  // False when the condition doesn't come true.
  bool RunUntil(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) return false;
      Frame();
    }
    return true;
  }
  bool IsConnected() const { return Model.UserPeer.IsConnected().Value(); }
  bool RunUntilConnected() {
    return RunUntil([this] { return IsConnected(); });
  }
  auto Peer() const { return Component.TryGetPeer(Network::NetworkSource::User); }

 private:
  // The only name there is.
  class LoopbackDns final : public Network::IDns {
   public:
    explicit LoopbackDns(const Framework::IpAddress& address) : _address(address) {}
    Framework::Awaiter<Network::HostAddresses> GetHostAddresses(std::string) override {
      return Framework::ToAsync(Network::HostAddresses(Framework::Right(std::vector{_address})));
    }

   private:
    const Framework::IpAddress& _address;
  };
