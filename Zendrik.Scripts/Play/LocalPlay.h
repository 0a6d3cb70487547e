#pragma once

#include <filesystem>

#include "Engine/Application/Application.h"
#include "Engine/Scopes/Scope.h"
#include "LocalServer/LocalServices.h"

// The local services in the client's own process, served at the beginning of each of its frames:
//
//   LocalPlay play(folder / "Services", {.IsStepped = true});
//   Engine::Application application({folder, "Content"});
//   play.Launch(application);
//
// They outlive the application, and may serve one after another.
namespace Zendrik::Game {

// Each is null while it is not open.
Engine::Scope* RootScope();
Engine::Scope* LobbyScope();
Engine::Scope* SessionScope();
// That of the current state; where that is not open, the deepest one that is.
Engine::Scope* CurrentScope();

struct LocalPlayOptions {
  // Client, services and the line between them go by the frames in place of the system's clock: nothing times out
  // however fast or slowly they are stepped, and a run repeats.
  bool IsStepped = false;
  std::optional<std::int64_t> StartTime = std::nullopt;  // of a stepped clock; now, where there is none
  LocalServer::ServicesOptions Services = {};
};

// The clocks of a device where time is stepped.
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
  const bool _isStepped;
  Framework::SetNow _clock;
  SteppedClocks _device{_clock};
  Framework::RealNow _servicesNow;

 public:
  LocalPlay(const std::filesystem::path& folder, LocalPlayOptions options);
  ~LocalPlay();

  // Opens the first scene.
  Engine::LoadHandle<Engine::Scene> Launch(Engine::Application& application);
  // Moves a stepped clock on, between two frames or two runs. What the client has asked by now is answered before.
  void Pass(std::chrono::milliseconds time);
  // The time that has passed, whatever date anybody sets.
  const Framework::INow& Clock() const { return _clock; }
  // Somebody sets the date of the device where time is stepped, at any moment. The services run there too, and hear of
  // it when the game is launched next, as programs that start and end with it do; unless they are elsewhere.
  void SetDate(std::chrono::milliseconds by) { _device.SetBy += by; }
  bool AreServicesElsewhere = false;

  LocalServer::LocalServices Services;
  // For servers of a test's own.
  std::function<void()> AlsoServe;

 private:
  void OnFrame();
  void Serve();

  Engine::WebRequests* _web = nullptr;
  std::chrono::nanoseconds _unspent{0};
  Framework::Subscription _frames;
};

}  // namespace Zendrik::Game
