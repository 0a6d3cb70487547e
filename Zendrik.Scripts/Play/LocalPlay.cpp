#include "Zendrik.Scripts/Play/LocalPlay.h"

#include <thread>

#include "Engine/Scopes/LifetimeScope.h"
#include "Engine/Storage/Flushing.h"
#include "Orvane.Framework/Network.Client/EnetSockets.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Lobby/Lobby.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;

bool WaitsForGameServer() {
  Engine::Scope* const lobby = LobbyScope();
  return lobby && (!lobby->Resolve<ICommandChannel>().IsConnected() ||
                   lobby->Resolve<CommandManagerModel>().IsSending().Value());
}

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

LocalPlay::LocalPlay(const std::filesystem::path& folder, LocalPlayOptions options)
    : _isStepped(options.IsStepped),
      _clock(ClockAt(options.StartTime)),
      _servicesNow(_device),
      Services(folder, WithClock(options.Services, _isStepped ? &_servicesNow : nullptr)) {
  StaticOptions::ServicesUrl = Services.Url();
  StaticOptions::Clocks = _isStepped ? &_device : nullptr;
  Engine::FilesWaitForDisk = !_isStepped;
  if (_isStepped) KeepLines();
}

LocalPlay::~LocalPlay() {
  StaticOptions::Clocks = nullptr;
  Engine::FilesWaitForDisk = true;
  Framework::LineTime = 0;
}

void LocalPlay::Launch(Engine::Application& application) {
  if (!AreServicesElsewhere) _servicesNow = Framework::RealNow(_device);
  _web = &application.Web();
  _frames = application.Frames().At(Engine::FramePoint::Input).Listen(Framework::On<&LocalPlay::OnFrame>(this));
  application.Assets().OpenScene("Start");
}

void LocalPlay::Pass(std::chrono::milliseconds time) {
  _clock.Set(Framework::ToInteger(_clock.Get()) + time.count());
}

void LocalPlay::Serve() {
  Services.Serve();
  if (AlsoServe) AlsoServe();
}

// On a busy machine a frame can take longer than a line lives, and in that time nobody serves it.
void LocalPlay::KeepLines() {
  const auto now = std::chrono::steady_clock::now();
  _lineTime += std::min<std::chrono::nanoseconds>(now - std::exchange(_lastFrame, now), 100ms);
  Framework::LineTime = static_cast<std::uint32_t>(_lineTime / 1ms);
}

void LocalPlay::OnFrame() {
  if (_isStepped) KeepLines();
  Serve();
  // A web request takes several turns.
  const auto end = std::chrono::steady_clock::now() + (_isStepped ? 250ms : 4ms);
  while (_web->IsBusy() && std::chrono::steady_clock::now() < end) {
    std::this_thread::sleep_for(100us);
    Serve();
  }
  if (!_isStepped) return;

  _unspent += std::chrono::nanoseconds(std::llround(Engine::Time::UnscaledDelta() * 1e9));
  Pass(std::chrono::floor<std::chrono::milliseconds>(_unspent));
  _unspent %= 1ms;

  // The longer an answer takes, the busier the machine is, and the more time its threads get.
  _framesWaited = WaitsForGameServer() ? _framesWaited + 1 : 0;
  const int turns = std::min(_framesWaited, 10);
  for (int turn = 0; turn < turns; ++turn) {
    std::this_thread::sleep_for(turns * 100us);
    Serve();
  }
  // Nobody asks for a push, so its frame must not be left to the threads.
  const auto confirmed = std::chrono::steady_clock::now() + 50ms;
  while (Services.Game.IsSending() && std::chrono::steady_clock::now() < confirmed) {
    std::this_thread::sleep_for(100us);
    Serve();
  }
}

}  // namespace Zendrik::Game
