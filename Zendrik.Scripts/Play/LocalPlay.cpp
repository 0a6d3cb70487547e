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

// The clock stands still until it is set.
Framework::SetNow ClockAt(std::optional<std::int64_t> time) {
  Framework::SetNow clock;
  clock.Set(time.value_or(Framework::ToInteger(Framework::RealNow().Get())));
  return clock;
}

void BehaveAsUsual() {
  StaticOptions::Clocks = nullptr;  // the system's clocks
  Engine::FilesWaitForDisk = true;
  Engine::WebRequests::HaveTimeouts = true;
}

// A stepped game is run frame by frame, for example by a test or a bot.
void BehaveTheSameEverywhere(const SteppedClocks& clocks) {
  StaticOptions::Clocks = &clocks;
  Engine::FilesWaitForDisk = false;           // the files needn't survive a power cut, and are written much faster
  Engine::WebRequests::HaveTimeouts = false;  // on a busy machine, an answer may take long
  Framework::EnetTime = 1;                    // the clock of the connection; 0 would mean the system's clock
  Engine::DeviceInfo::Current().Language = "en";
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

// Returns the innermost scope that is open. A scope holds the services of a part of the game.
Engine::Scope* CurrentScope() {
  Engine::Scope* const session = SessionScope();
  if (session) {
    Engine::Scope* const state = session->Resolve<ActualResolverProvider>().ActualResolver();  // null between states
    return state ? state : session;
  }
  Engine::Scope* const lobby = LobbyScope();
  return lobby ? lobby : RootScope();
}

// In a stepped game, time passes only with the frames, and `_clock` counts it. The client reads this time through
// `_device`, and the services through `_servicesClock`.
LocalPlay::LocalPlay(const std::filesystem::path& folder, LocalPlayOptions options)
    : _isStepped(options.IsStepped),
      _clock(ClockAt(options.StartTime)),
      _servicesClock(_device),
      Services(folder,
               WithClock(options.Services, _isStepped ? &_servicesClock : nullptr)) {  // null: the system's clock
  StaticOptions::ServicesUrl = Services.Url();
  if (_isStepped) {
    BehaveTheSameEverywhere(_device);
  } else {
    BehaveAsUsual();
  }
}

LocalPlay::~LocalPlay() {
  BehaveAsUsual();
  Framework::EnetTime = 0;  // the connection uses the system's clock again
}

Engine::LoadHandle<Engine::Scene> LocalPlay::Launch(Engine::Application& application) {
  // The clock of the services reads the date of the device only once, when it is created. A test or a bot may have
  // changed this date since the last launch (SetDate). Services on another machine keep their clock.
  if (!AreServicesElsewhere) _servicesClock = Framework::RealNow(_device);

  _web = &application.Web();  // OnFrame gives the services time to answer the game's requests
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
  FinishWebRequests();
  if (_isStepped) AdvanceClocks();
}

// Lets the services answer the game's web requests, except for those that they were told to hold back (Held).
void LocalPlay::FinishWebRequests() {
  // If a person is playing, wait for 4 ms at most, so that the picture doesn't stop. A test or a bot (_isStepped) waits
  // much longer, because it must get each answer in the same frame every time.
  const auto end = std::chrono::steady_clock::now() + (_isStepped ? 10s : 4ms);
  const auto isAsking = [this] { return _web->UnderWay() > static_cast<int>(Services.Http.Held()); };
  while (isAsking() && std::chrono::steady_clock::now() < end) {
    std::this_thread::sleep_for(100us);
    Serve();
  }
}

// The clocks only know whole milliseconds, so the rest of the frame's time is kept for the next frame.
void LocalPlay::AdvanceClocks() {
  _unspent += std::chrono::nanoseconds(std::llround(Engine::Time::UnscaledDelta() * 1e9));
  const auto passed = std::chrono::floor<std::chrono::milliseconds>(_unspent);
  _unspent -= passed;
  _clock.Set(Framework::ToInteger(_clock.Get()) + passed.count());

  // EnetTime is the connection's clock. If it moved by several seconds, the connection would seem to be broken.
  Framework::EnetTime += static_cast<std::uint32_t>(std::min(passed, 100ms) / 1ms);
}

}  // namespace Zendrik::Game
