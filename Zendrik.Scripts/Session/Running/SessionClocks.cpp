// Services that need the time during a session.

#include <fmt/format.h>

#include "Engine/Application/Application.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Preferences/StoredCheat.h"
#include "Zendrik.Scripts/Common/Settings/StartOptions.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Development/Cheats.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Session/Time/TimeModel.h"

namespace Zendrik::Game {

// In each frame, tells the rules of the game what time it is.
class UserTimeController final : public IScopeTickableUnpausable<SessionInstaller> {
 public:
  UserTimeController(const TimeModel& time, Shared::IUser& user) : _now(time.UserNow()), _user(user) {}
  void ScopeTick() override { _user.Time().CurrentTime.SetValue(Framework::ToInteger(_now.Get())); }

 private:
  const Framework::INow& _now;
  Shared::IUser& _user;
};

// Stops the game five minutes before the server restarts for maintenance.
class RestartTsController final : public IScopeTickableUnpausable<SessionInstaller> {
 public:
  // The server can announce the restart while the session still loads.
  RestartTsController(GameConfig& config, Shared::ClientEvents& events, Shared::UserClientData& user,
                      ExceptionsModel& exceptions, const TimeModel& time)
      : _works(config.TechnicalWorks()),
        _user(user),
        _exceptions(exceptions),
        _now(time.UserNow()),
        _changed(
            events.RestartTsChanged.Handler.Listen(Framework::On<&RestartTsController::OnReceiveRestartTs>(this))) {}

  void ScopeTick() override {
    // If the server has announced a restart since the last frame, this is its time.
    const std::optional<std::int64_t> announced = std::exchange(_lastReceivedValue, std::nullopt);
    if (announced) NoteRestart(*announced);

    const bool isRestartNear = _works.ConnectionRestartReady(_now);  // true from five minutes before the restart on
    if (isRestartNear) {
      // This opens a dialog. While it is open, the game is paused, and this function isn't called. Afterwards, the game
      // is loaded again.
      _exceptions.Process(
          TechnicalWorksExceptionParameters("Technical works started", {}, _works.StartTs, _works.Duration));
    }
  }

 private:
  // ScopeTick deals with the restart in the next frame.
  void OnReceiveRestartTs(std::int64_t restartTs) { _lastReceivedValue = restartTs; }

  // A time of 0 means that the server has called the restart off.
  void NoteRestart(std::int64_t restartTs) {
    _user.RestartTs().SetValue(restartTs);
    _works.Enable = restartTs != 0;
    _works.StartTs = restartTs;
  }

  TechnicalWorksConfig& _works;
  Shared::UserClientData& _user;
  ExceptionsModel& _exceptions;
  const Framework::INow& _now;
  std::optional<std::int64_t> _lastReceivedValue;  // empty if there is nothing new
  Framework::Subscription _changed;
};

// Loads the game again when the player comes back after a while. The start options say after how many seconds.
class AfkReloadController final : public IStartable, public IDisposable {
 public:
  AfkReloadController(ILobbyReloadController& lobby, StartOptionsContainer& options, const Framework::INow& now)
      : _lobby(lobby), _settings(options.Options), _now(now) {}

  // By the cheat _reloadAfkTimeout, developers can change how long a player may be away.
  void Start() override {
    using Framework::On;
    _focusChanged = Engine::Application::Current().FocusChanged.Listen(On<&AfkReloadController::OnFocusChanged>(this));
    _timeoutChanged = _reloadAfkTimeout.Value.Changed.Listen(On<&AfkReloadController::TimeoutChanged>(this));
    _reloadAfkTimeout.Value.SetValue(_settings->AfkReloadTimeoutSeconds);
  }
  void Dispose() override { _focusChanged = {}; }

 private:
  void TimeoutChanged(int, int seconds) { _settings->AfkReloadTimeoutSeconds = seconds; }

  // EndAbsence loads the game again if the player was away for too long.
  void OnFocusChanged(bool hasFocus) {
    const bool wasAway = _afkStartTime.has_value();
    const bool hasLeft = !hasFocus && !wasAway;
    const bool hasReturned = hasFocus && wasAway;
    if (hasLeft) {
      _afkStartTime = _now.Get();
      Engine::Logger::Log("Afk timer start");
    }
    if (hasReturned) EndAbsence();
  }

  // Developers can switch off the reload (_disableReloadAfk).
  void EndAbsence() {
    const double seconds = (_now.Get() - *_afkStartTime) / 1000;
    _afkStartTime.reset();
    const bool wasAwayTooLong = seconds > _settings->AfkReloadTimeoutSeconds;
    if (wasAwayTooLong && !_disableReloadAfk) {
      Engine::Logger::LogWarning(fmt::format("Reload game because afk duration is {0}", seconds));
      _lobby.Reload();
    } else {
      Engine::Logger::Log(fmt::format("Afk end. Duration: {0}", seconds));
    }
  }

  StoredCheatBool _disableReloadAfk{"Disable afk reload", false, CheatCategories::Administration};
  StoredCheatInt _reloadAfkTimeout{"Reload Afk Timeout", 60, CheatCategories::Administration};
  ILobbyReloadController& _lobby;
  Engine::Ref<StartOptions> _settings;
  const Framework::INow& _now;
  std::optional<double> _afkStartTime;  // when the player has left; empty while they are here
  Framework::Subscription _focusChanged, _timeoutChanged;
};

const Services<UserTimeController, RestartTsController, AfkReloadController> services;

}  // namespace Zendrik::Game
