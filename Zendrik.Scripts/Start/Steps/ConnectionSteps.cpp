// The start steps that prepare the connection to the servers.

#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Engine/Web/EngineHttpTransport.h"
#include "Engine/Web/Ping.h"
#include "Orvane.Local.Network/Options/ConnectionParams.h"
#include "Orvane.Local.Network/Options/NetworkOptions.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Session/Application/BuildSettings.h"
#include "Zendrik.Scripts/Session/Lobby/LoadContext.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"
#include "Zendrik.Scripts/Session/Network/SavedSignIn.h"

namespace Zendrik::Game {

// The device is connected to the internet if at least one of the servers for the game's content answers.
class CheckEthernetConnectionStep final : public AsyncStartStep {
 public:
  CheckEthernetConnectionStep(const BuildSettings& build, const Network::NetworkOptions& options)
      : _build(build), _options(options) {}

  Awaiter<> Execute(LoadContext& context, CancellationToken) override {
    // If one of these servers answers, the device is connected to the internet.
    for (const std::string& url : _build.CdnUrls) {
      try {
        if (co_await IsReachable(Engine::UrlHost::Of(url))) co_return;
      } catch (const std::exception& error) {
        Engine::Logger::LogWarning(fmt::format("Ping: {0} failed: {1}", url, error.what()));
      }
    }
    context.ProcessError(NoEthernetExceptionParameters("No ethernet connection"));
  }

 private:
  Awaiter<bool> IsReachable(Engine::UrlHost host) {
    const auto address = Framework::IpAddress::Parse(host.Name);  // the name may be an address, such as "127.0.0.1"
    if (address) co_return co_await PingAsync(*address, host.Port);

    const Network::HostAddresses found = co_await _dns.GetHostAddresses(host.Name);
    if (found.IsLeft()) throw Framework::Error(found.AsLeft());
    for (const Framework::IpAddress& each : found.AsRight()) {
      if (co_await PingAsync(each, host.Port)) co_return true;
    }
    co_return false;
  }

  Awaiter<bool> PingAsync(Framework::IpAddress address, std::uint16_t port) {
    Engine::Ping ping(address, port);
    const double start = Engine::Time::UnscaledNow();
    while (true) {
      const std::optional<bool> isAnswered = ping.IsAnswered();  // nothing as long as that isn't known
      if (isAnswered) co_return *isAnswered;
      const double waitedMs = (Engine::Time::UnscaledNow() - start) * 1000;
      if (waitedMs > _options.PingTimeoutMs) co_return false;
      co_await Engine::NextFrame();
    }
  }

  const BuildSettings& _build;
  const Network::NetworkOptions& _options;
  const DeviceNow _now{};
  Network::EngineDns _dns{_options.HostTimeoutMs, _now};
};

// Creates the objects by which the running game talks to the servers.
class WuxConnectCreateStep final : public SyncStartStep {
 public:
  WuxConnectCreateStep(const Network::ConnectionParams& params, Engine::WebRequests& web)
      : _params(params), _web(web) {}

  void Execute(LoadContext& context) override {
    context.Dns = std::make_unique<Network::EngineDns>(_params.DnsResolveTimeout, *context.RealNow);
    context.HttpTransport =
        std::make_unique<Engine::EngineHttpTransport>(_web, std::chrono::milliseconds(_params.HttpDefaultTimeout));
    context.HttpProtocol = std::make_unique<Framework::Http::HttpProtocol>(*context.HttpTransport);

    // A host sends and receives packets on a thread of its own, and needs a clock there. context.RealNow may be a clock
    // that the main thread sets.
    static const Framework::RealNow systemNow;
    context.HostFactory = Network::CreateHostFactory(_params, systemNow);
  }

 private:
  const Network::ConnectionParams& _params;
  Engine::WebRequests& _web;
};

// Does nothing: an offline game connects like any other.
class CreateOfflineConnectionStep final : public AsyncStartStep {
 public:
  Awaiter<> Execute(LoadContext&, CancellationToken) override { return Framework::ToAsync(); }
};

// Tells the running game under which key the player's sign-in is stored on the device.
class LoadAuthTokenStep final : public AsyncStartStep {
 public:
  Awaiter<> Execute(LoadContext& context, CancellationToken) override {
    context.AuthToken = AuthKey;
    return Framework::ToAsync();
  }
};

// Chooses the server for the sign-in: the first that answers, even with an error.
class SelectServerAddressStep final : public AsyncStartStep {
 public:
  explicit SelectServerAddressStep(Engine::WebRequests& web)
      : _transport(web, std::chrono::milliseconds(Network::NetworkConfig::HttpTimeout)) {}

  Awaiter<> Execute(LoadContext& context, CancellationToken token) override {
    while (true) {
      for (const std::string& url : context.GameConfig->ConnectionUrls()) {
        // A service at "https://example.com/accounts" says at "https://example.com/healthz" whether it is running.
        const std::string healthUrl = url.substr(0, url.rfind('/') + 1) + "healthz";
        const auto answer = co_await _transport.Send("GET", healthUrl, {}, {});
        const bool isRunning = answer.IsRight();
        if (isRunning) co_return context.GameConfig->InitializeQvUrl(url);  // the client signs in at this address
        Engine::Logger::LogError(answer.AsLeft());
      }
      co_await Engine::Seconds(1, token);  // throws an error if the token is cancelled, which ends the loop
    }
  }

 private:
  Engine::EngineHttpTransport _transport;
};

const Services<CheckEthernetConnectionStep, WuxConnectCreateStep, CreateOfflineConnectionStep, LoadAuthTokenStep,
               SelectServerAddressStep>
    services;

}  // namespace Zendrik::Game
