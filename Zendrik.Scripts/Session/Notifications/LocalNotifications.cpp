// Reminders that the device shows while the player isn't playing, such as "Your energy is full". They are scheduled
// whenever the player leaves the game, and cancelled when they return. The configuration lists them. Players who have
// switched off "Notifications" in the settings get none.

#include <fmt/format.h>

#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Notifications/NotificationDescriptions.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Settings/GameSettings.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Session/Sdks/NotificationSdks.h"

namespace Zendrik::Game {

class MobileNotificationScheduler final : public Service {
 public:
  MobileNotificationScheduler(Shared::IUser& user, INotificationCenter& center, const Framework::INow& now)
      : _metadata(user.Metadata()), _center(center), _now(now) {
    _center.Initialize("default");
  }

  // No answer for 30 seconds counts as a refusal.
  Awaiter<bool> RequestPermissions() {
    constexpr double timeoutMs = 30000;
    _center.RequestPermission();
    const double deadline = _now.Get() + timeoutMs;
    while (_now.Get() <= deadline) {
      const std::optional<bool> isPermitted = _center.IsPermitted();
      if (isPermitted) co_return *isPermitted;
      co_await Engine::NextFrame();
    }
    co_return false;
  }

  // A channel is a group of reminders, and must be registered first.
  void ScheduleNotification(const Shared::LocalNotification& notification) {
    if (!_center.HasChannel(notification.ChannelId)) {
      CreateChannel(_metadata.NotificationChannels.Get(notification.ChannelId));
    }
    _center.Schedule({.ChannelId = notification.ChannelId,
                      .Title = Translate(notification.Title),
                      .Text = Translate(notification.Text),
                      .SmallIcon = notification.Icon,
                      .FireTime = Framework::ToInteger(DeviceNow().Get()) + notification.Delay});
  }

  void UnscheduleAll() {
    _center.CancelAllScheduled();
    _center.ClearBadge();
  }

 private:
  // The player can switch off a channel in the settings of the device.
  void CreateChannel(const Shared::NotificationChannelDescription& description) {
    _center.RegisterChannel({.Id = description.Id(),
                             .Name = Translate(description.Name),
                             .Description = Translate(description.Description),
                             .Rank = DeviceNotificationChannel::Importance::High,
                             .EnableLights = true});
    Engine::Logger::Log("channel created: " + description.Id());
  }

  const Shared::Metadata& _metadata;
  INotificationCenter& _center;
  const Framework::INow& _now;
};

class NotificationsController final : public IAsyncStartable, public IDisposable {
 public:
  NotificationsController(MobileNotificationScheduler& scheduler, Shared::IUser& user, AnalyticsModel& analytics,
                          const GameSettings& settings)
      : _scheduler(scheduler), _user(user), _analytics(analytics), _settings(settings) {
    Engine::Logger::Log("Create NotificationsController");
  }

  Awaiter<> StartAsync(CancellationToken token) override {
    Engine::Logger::Log("Start NotificationsController");
    _scheduler.UnscheduleAll();  // the reminders of the last run
    _focus = Engine::Application::Current().FocusChanged.Listen(Framework::On<&NotificationsController::OnFocus>(this));
    _isPermitted = co_await _scheduler.RequestPermissions();
    if (!token.IsCancelled()) _analytics.SendPushState(*_isPermitted);
  }
  void Dispose() override { _focus = {}; }

 private:
  // Reminders are for players who are away.
  void OnFocus(bool hasFocus) {
    Engine::Logger::Log(fmt::format("OnApplicationFocus Changed: {0}", hasFocus));
    if (hasFocus) return _scheduler.UnscheduleAll();

    if (!_settings.Settings.Notify) return;  // the player has switched reminders off

    // _isPermitted is empty until the player has answered whether the game may show reminders.
    if (!_isPermitted.has_value()) return Engine::Logger::Log("_scheduler is not completed");
    if (!*_isPermitted) return Engine::Logger::Log("_scheduler result false");
    ScheduleAll();
  }

  // With a delay of 0, there is nothing to remind of: the energy, for example, is already full.
  void ScheduleAll() {
    for (const Shared::LocalNotificationDescription& description : _user.Metadata().LocalNotifications) {
      if (!description.Requirement->IsMet(_user)) continue;
      const Shared::LocalNotification notification = description.CreateNotification(_user);
      if (notification.Delay < 1) continue;
      Engine::Logger::Log(fmt::format("Schedule notification: {0}\nchannel:\t{1}\ntitle:\t{2}\ntext:\t{3}\ndelay:\t{4}",
                                      notification.Id, notification.ChannelId, notification.Title, notification.Text,
                                      notification.Delay));
      _scheduler.ScheduleNotification(notification);
    }
  }

  MobileNotificationScheduler& _scheduler;
  Shared::IUser& _user;
  AnalyticsModel& _analytics;
  const GameSettings& _settings;
  std::optional<bool> _isPermitted;  // empty until the player has answered
  Framework::Subscription _focus;
};

// In the test environment, there are no reminders, so that the player isn't asked for permission.
const Engine::ServiceGroup localNotifications("NotificationsController", [](Engine::ScopeBuilder& builder) {
  if (!StaticOptions::TestEnvironment) builder.Add<NotificationsController>(Engine::As::EntryPoint);
});
const Services<MobileNotificationScheduler> services;  // registers the scheduler, which the controller uses

}  // namespace Zendrik::Game
