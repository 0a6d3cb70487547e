#include "Zendrik.Scripts/Play/LocalPlay.h"

#include <thread>

#include "Engine/Application/Device.h"
#include "Engine/Scopes/LifetimeScope.h"
#include "Engine/Storage/Flushing.h"
#include "Orvane.Framework/Network.Client/EnetSockets.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"
#include "Zendrik.Scripts/Session/Running/SessionSteps.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;

LocalServer::ServicesOptions WithClock(LocalServer::ServicesOptions options, const Framework::INow* clock) {
  options.Now = clock;
  return options;
}

Framework::SetNow ClockAt(std::optional<std::int64_t> time) {
  Framework::SetNow clock;
  clock.Set(time.value_or(Framework::ToInteger(Framework::RealNow().Get())));
  return clock;
}

}  // namespace

Engine::Scope* RootScope() {
  return Engine::LifetimeScope::Root();
}

Engine::Scope* LobbyScope() {
  return RootScope() ? RootScope()->Resolve<LobbyLifetimeScopeService>().LifetimeScope() : nullptr;
}

Engine::Scope* SessionScope() {
  return LobbyScope() ? LobbyScope()->Resolve<SessionLifetimeScopeService>().LifetimeScope.Get() : nullptr;
}

Engine::Scope* CurrentScope() {
  Engine::Scope* const session = SessionScope();
  Engine::Scope* const state = session ? session->Resolve<ActualResolverProvider>().ActualResolver() : nullptr;
  for (Engine::Scope* scope : {state, session, LobbyScope()}) {
    if (scope) return scope;
  }
  return RootScope();
}

LocalPlay::LocalPlay(const std::filesystem::path& folder, LocalPlayOptions options)
    : _isStepped(options.IsStepped),
      _clock(ClockAt(options.StartTime)),
      _servicesNow(_device),
      Services(folder, WithClock(options.Services, _isStepped ? &_servicesNow : nullptr)) {
  StaticOptions::ServicesUrl = Services.Url();
  StaticOptions::Clocks = _isStepped ? &_device : nullptr;
  Engine::FilesWaitForDisk = Engine::WebRequests::HaveTimeouts = !_isStepped;
  if (!_isStepped) return;
  Framework::LineTime = 1;
  Engine::DeviceInfo::Current().Language = "en";
}

LocalPlay::~LocalPlay() {
  StaticOptions::Clocks = nullptr;
  Engine::FilesWaitForDisk = Engine::WebRequests::HaveTimeouts = true;
  Framework::LineTime = 0;
}

Engine::LoadHandle<Engine::Scene> LocalPlay::Launch(Engine::Application& application) {
  if (!AreServicesElsewhere) _servicesNow = Framework::RealNow(_device);
  _web = &application.Web();
  _frames = application.Frames().At(Engine::FramePoint::Input).Listen(Framework::On<&LocalPlay::OnFrame>(this));
  return application.Assets().OpenScene("Start");
}

void LocalPlay::Pass(std::chrono::milliseconds time) {
  Serve();
  _clock.Set(Framework::ToInteger(_clock.Get()) + time.count());
}

void LocalPlay::Serve() {
  Services.Serve();
  if (AlsoServe) AlsoServe();
}

void LocalPlay::OnFrame() {
  Serve();
  // A web request takes several turns.
  const auto isAsking = [this] { return _web->UnderWay() > static_cast<int>(Services.Http.Held()); };
  const auto end = std::chrono::steady_clock::now() + (_isStepped ? 10s : 4ms);
  while (isAsking() && std::chrono::steady_clock::now() < end) {
    std::this_thread::sleep_for(100us);
    Serve();
  }
  if (!_isStepped) return;

  _unspent += std::chrono::nanoseconds(std::llround(Engine::Time::UnscaledDelta() * 1e9));
  const auto passed = std::chrono::floor<std::chrono::milliseconds>(_unspent);
  _unspent -= passed;
  _clock.Set(Framework::ToInteger(_clock.Get()) + passed.count());
  // One long frame must not look like a line on which nothing comes.
  Framework::LineTime += static_cast<std::uint32_t>(std::min(passed, 100ms) / 1ms);
}

}  // namespace Zendrik::Game
