#pragma once

#include <filesystem>

#include "Engine/Application/Application.h"
#include "Engine/Scopes/Scope.h"
#include "LocalServer/LocalServices.h"

// Runs the game server and the other online services in the same process as the client. At the beginning of each of the
// client's frames, the services answer what the client has asked:
//
//   LocalPlay play(folder / "Services", {.IsStepped = true});
//   Engine::Application application({folder, "Content"});
//   play.Launch(application);
//
// The LocalPlay must be created before the application, and destroyed after it. When the application has ended, another
// one can be launched with the same LocalPlay.
namespace Zendrik::Game {

// A scope is a set of services that exist together. There are four scopes, each inside the one before:
//
//   RootScope      exists as long as the program runs
//   LobbyScope     has what needs a signed-in player
//   SessionScope   has what needs the player's state
//   CurrentScope   has what belongs to the current state of the game, such as the board
//
// The functions return null if their scope isn't open. But CurrentScope then returns the innermost scope that is open.
Engine::Scope* RootScope();
Engine::Scope* LobbyScope();
Engine::Scope* SessionScope();
Engine::Scope* CurrentScope();

struct LocalPlayOptions {
  // If set, time passes only with the client's frames, not with the system's clock. So the same run always gives the
  // same result, and nothing times out on a slow machine.
  bool IsStepped = false;
  // In milliseconds since 1970. By default, a stepped game begins at the current date.
  std::optional<std::int64_t> StartTime = std::nullopt;
  LocalServer::ServicesOptions Services = {};
};

// `SetBy` says by how much somebody has moved the date of the device.
class SteppedClocks final : public Framework::DeviceClocks {
 public:
  explicit SteppedClocks(const Framework::INow& time) : _time(time) {}
  double Date() const override { return _time.Get() + static_cast<double>(SetBy.count()); }
  double Uptime() const override { return _time.Get(); }

  std::chrono::milliseconds SetBy{0};

 private:
  const Framework::INow& _time;
};

class LocalPlay {
  // The clocks must be created before Services, which uses them.
  const bool _isStepped;
  Framework::SetNow _clock;
  SteppedClocks _device{_clock};
  Framework::RealNow _servicesClock;

 public:
  LocalPlay(const std::filesystem::path& folder, LocalPlayOptions options);
  ~LocalPlay();

  Engine::LoadHandle<Engine::Scene> Launch(Engine::Application& application);
  // Lets this much time pass at once in a stepped game, between two frames or while the game is closed.
  void Pass(std::chrono::milliseconds time);
  // This clock doesn't change when somebody sets the date of the device.
  const Framework::INow& Clock() const { return _clock; }
  // Sets the date of the device forwards or back, as if the player had done so. The services notice it at the next
  // launch, unless AreServicesElsewhere says that they run on another machine.
  void SetDate(std::chrono::milliseconds by) { _device.SetBy += by; }
  bool AreServicesElsewhere = false;

  LocalServer::LocalServices Services;
  // If a test runs other servers too, it lets them answer here.
  std::function<void()> AlsoServe;

 private:
  void OnFrame();
  void FinishWebRequests();
  void AdvanceClocks();
  void Serve();

  Engine::WebRequests* _web = nullptr;
  std::chrono::nanoseconds _unspent{0};  // time of past frames that was too short for a millisecond of the clock
  Framework::Subscription _frames;
};

}  // namespace Zendrik::Game
