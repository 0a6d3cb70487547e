#include <gmock/gmock.h>

#include <chrono>
#include <functional>
#include <random>
#include <thread>

#include "LocalServer/GameServer.h"
#include "LocalServer/Tests/BadNetwork.h"
#include "Orvane.Framework/Network.Client/EnetHost.h"
#include "Orvane.Local.Network/Commands/NetworkCommandController.h"
#include "Orvane.Local.Network/Session/NetworkUpdates.h"
#include "Orvane.Local.Network/StateMachines/SessionStateMachines.h"
#include "Orvane.Local.Network/Tests/TestLog.h"
#include "Orvane.Tools/StateMachine/StateMachineRunners.h"

namespace LocalServer {
namespace {

using namespace Framework;
using Network::HostState;
using Network::NetworkContext;
using Network::NetworkModel;
using Network::NetworkPeerModel;
using Network::NetworkPeerState;

const std::string Token = "secret-7f3a";

// Time that passes faster, so that the pauses between attempts don't hold up a test.
class FastNow final : public INow {
 public:
  double Get() const override { return 200 * _real.Get(); }

 private:
  RealNow _real;
};

class LoopbackDns final : public Network::IDns {
 public:
  explicit LoopbackDns(AddressFamily family) : _family(family) {}
  Awaiter<Network::HostAddresses> GetHostAddresses(std::string) override {
    return ToAsync(Network::HostAddresses(Right(std::vector{IpAddress::Loopback(_family)})));
  }

 private:
  AddressFamily _family;
};

// The client's session as the game runs it, and the server, both in the test's thread.
class Session : public testing::TestWithParam<AddressFamily> {
 protected:
  Session() {
    _server.Grant("ann", Token);
    _controller.Activate();
    _hostStates.Activate();
    _peerStates.Activate();
    _model.Uid = "ann";
    _model.Start();
  }
  ~Session() override {
    _model.Dispose();
    _hostStates.Deactivate();
    _peerStates.Deactivate();
  }

  void Frame() {
    _server.Serve();
    _hostUpdate.Update(0);
    _peerUpdate.Update(0);
    _timers.Update();
    _hostMachine.Update(0);
    _peerMachine.Update(0);
    if (_peerState.State().Value() == NetworkPeerState::ReceiveConnectionData) {
      _model.UserPeer.ConnectionData = {"ann", Token, IpAddress::Loopback(GetParam()), "localhost", _server.Port(), 5};
    }
  }
  bool RunUntil(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) return false;
      Frame();
      std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
    return true;
  }
  bool RunUntilConnected() {
    return RunUntil([this] { return _model.UserPeer.IsConnected().Value(); });
  }

  GameServer _server{[this](const std::string& uid, const std::string& type, BinaryReadStream&) {
                       ++_handled;
                       return type == "bad" ? Reply(Left(StringValue("out_of_sync"))) : Reply(Right(StringValue(uid)));
                     },
                     GetParam()};
  int _handled = 0;

  Network::TestLog _log;
  RealNow _now;
  FastNow _fastNow;
  Timers _timers{_fastNow};
  LoopbackDns _dns{GetParam()};
  Network::NetworkErrorsModel _errors{_log};
  Network::DnsModel _dnsModel{_dns, _timers, _errors};
  Network::NetworkSettings _settings{.QvUrl = "http://localhost:80"};
  NetworkContext _context{_timers, _log, _settings, _dnsModel, _errors};
  Network::NetworkOptions _options;
  NetworkModel _model{_options, _log};
  Network::NetworkComponent _component{
      [this] { return std::make_unique<EnetHost>(EnetHostOptions{.MinTimeout = 10, .MaxTimeout = 100}, _now); }, _now, _log};
  Network::NetworkCommandController _controller{_context, _model, _component};
  Network::NetworkHostUpdateSystem _hostUpdate{_context, _model, _component};
  Network::NetworkPeerUpdateSystem _peerUpdate{_model.UserPeer, _component};

  Network::NetworkStateMachineDescription _hostDescription = Network::CreateNetworkDescription();
  Network::NetworkPeerStateMachineDescription _peerDescription = Network::CreateUserDescription();
  Tools::StateMachine::StateMachineModel<HostState> _hostState;
  Tools::StateMachine::StateMachineModel<NetworkPeerState> _peerState;
  Tools::StateMachine::StateMachineSystem<HostState, NetworkContext, NetworkModel> _hostMachine{
      _hostState, _hostDescription, _model, _now};
  Tools::StateMachine::StateMachineSystem<NetworkPeerState, NetworkContext, NetworkPeerModel, const NetworkModel>
      _peerMachine{_peerState, _peerDescription, _model, _now};
  Tools::StateMachine::StateMachineController<HostState, NetworkContext, NetworkModel> _hostStates{
      _context, _model, _hostState, _hostDescription};
  Tools::StateMachine::StateMachineController<NetworkPeerState, NetworkContext, NetworkPeerModel, const NetworkModel>
      _peerStates{_context, _model.UserPeer, _model, _peerState, _peerDescription};
};

INSTANTIATE_TEST_SUITE_P(Families, Session, testing::Values(AddressFamily::IPv4, AddressFamily::IPv6),
                         [](const auto& test) { return test.param == AddressFamily::IPv4 ? "IPv4" : "IPv6"; });

TEST_P(Session, ConnectsByItselfAndAnswers) {
  ASSERT_TRUE(RunUntilConnected());
}

struct BadNetworkFirst {
  BadNetwork Network{7};
};
class SessionOnBadNetwork : BadNetworkFirst, public Session {
 protected:
  void Send() {
    const auto peer = _component.TryGetPeer(Network::NetworkSource::User);
    if (!peer) return;
    ++_sent;
    _requests.push_back(Follow(peer->Request(Message)));
  }
  Awaiter<> Follow(Awaiter<Reply> request) {
    const Reply reply = co_await std::move(request);
    ++_ended[(reply.IsRight() ? reply.AsRight() : reply.AsLeft()).AsString()];
  }
  int Ended() const {
    int sum = 0;
    for (const auto& [how, count] : _ended) sum += count;
    return sum;
  }

  const Bytes Message = [] {
    BinaryWriteStream stream;
    stream.WriteString("get_user_data_request", 64);
    return stream.ToArray();
  }();
  int _sent = 0;
  std::map<std::string, int> _ended;
  std::vector<Awaiter<>> _requests;
};

INSTANTIATE_TEST_SUITE_P(Families, SessionOnBadNetwork, testing::Values(AddressFamily::IPv4, AddressFamily::IPv6),
                         [](const auto& test) { return test.param == AddressFamily::IPv4 ? "IPv4" : "IPv6"; });

TEST_P(SessionOnBadNetwork, MendsItselfThroughAThousandCuts) {
  std::mt19937 random(3);
  const auto start = std::chrono::steady_clock::now();
  for (int cut = 0; cut < 1000; ++cut) {
    for (auto frames = random() % 40; frames > 0; --frames) {
      Send();
      Frame();
      std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
    if (cut % 10 == 0) {
      ASSERT_TRUE(RunUntilConnected()) << cut << " " << int(_peerState.State().Value()) << " " << int(_hostState.State().Value()) << [&]{ std::string t; for (std::size_t i = _log.Lines.size() > 60 ? _log.Lines.size()-60 : 0; i < _log.Lines.size(); ++i) t += "\n" + _log.Lines[i]; return t; }();
    }
    const auto kind = random() % 10;
    if (kind == 0) {
      _server.Restart();
    } else if (kind == 1) {
      _model.Stop();
    } else if (kind < 6) {
      _server.Cut(5);
    } else if (const auto peer = _component.TryGetPeer(Network::NetworkSource::User)) {
      peer->DisconnectNow();
    }
  }
  std::cerr << std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() << "s\n";
  ASSERT_TRUE(RunUntilConnected())<< " " << int(_peerState.State().Value()) << " " << int(_hostState.State().Value()) << [&]{ std::string t; for (std::size_t i = _log.Lines.size() > 30 ? _log.Lines.size()-30 : 0; i < _log.Lines.size(); ++i) t += "\n" + _log.Lines[i]; return t; }();
  Send();
  EXPECT_TRUE(RunUntil([this] { return Ended() == _sent; })) << Ended() << " of " << _sent;
  for (const auto& [how, count] : _ended) std::cerr << how << " " << count << "\n";
  std::cerr << std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() << "s\n";
}

}  // namespace
}  // namespace LocalServer
