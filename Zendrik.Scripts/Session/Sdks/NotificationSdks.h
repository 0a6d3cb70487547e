#pragma once

#include <optional>

#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Session/Sdks/SdkValues.h"

namespace Zendrik::Game {

struct PushMessage {
  std::string From;
  TextMap Data;
};

// Messages that servers send to the device.
class IPushSdk {
 public:
  virtual ~IPushSdk() = default;

  Framework::Event<const std::string&> TokenReceived;  // a secret
  Framework::Event<const PushMessage&> MessageReceived;

  // The token is told now or soon, and again whenever it changes.
  virtual void RequestToken() = 0;
};

struct DeviceNotificationChannel {
  enum class Importance { Low, Default, High };

  std::string Id, Name, Description;
  Importance Rank = Importance::Default;
  bool EnableLights = false, CanBypassDnd = false, CanShowBadge = false, EnableVibration = false;
};

struct DeviceNotification {
  std::string ChannelId, Title, Text, SmallIcon;
  std::int64_t FireTime = 0;  // milliseconds since 1970-01-01 UTC
  bool ShowInForeground = false;
};

// The device's own reminders.
class INotificationCenter {
 public:
  virtual ~INotificationCenter() = default;

  virtual void Initialize(const std::string& defaultChannelId) = 0;
  virtual void RequestPermission() = 0;
  // Nothing while the player is being asked.
  virtual std::optional<bool> IsPermitted() const = 0;
  // Whether this process has registered it.
  virtual bool HasChannel(const std::string& id) const = 0;
  virtual void RegisterChannel(const DeviceNotificationChannel& channel) = 0;
  virtual void Schedule(const DeviceNotification& notification) = 0;
  virtual void CancelAllScheduled() = 0;
  virtual void ClearBadge() = 0;
};

}  // namespace Zendrik::Game
