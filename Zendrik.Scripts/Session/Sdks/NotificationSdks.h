#pragma once

#include <optional>

#include "Orvane.Framework/Events/Event.h"
#include "Zendrik.Scripts/Session/Sdks/SdkValues.h"

namespace Zendrik::Game {

// A message from a server to this device.
struct PushMessage {
  std::string From;
  TextMap Data;
};

class IPushSdk {
 public:
  virtual ~IPushSdk() = default;

  Framework::Event<const std::string&> TokenReceived;  // the device's address for servers; secret
  Framework::Event<const PushMessage&> MessageReceived;

  // TokenReceived is raised now or a little later, and again whenever the token changes.
  virtual void RequestToken() = 0;
};

// A group of notifications, which the player can switch off in the settings of the device.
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

// Shows notifications at certain times, even if the game isn't running.
class INotificationCenter {
 public:
  virtual ~INotificationCenter() = default;

  virtual void Initialize(const std::string& defaultChannelId) = 0;
  virtual void RequestPermission() = 0;
  // Returns std::nullopt if the player hasn't answered yet.
  virtual std::optional<bool> IsPermitted() const = 0;
  // Only true if the channel has been registered since the game was started.
  virtual bool HasChannel(const std::string& id) const = 0;
  virtual void RegisterChannel(const DeviceNotificationChannel& channel) = 0;
  virtual void Schedule(const DeviceNotification& notification) = 0;
  virtual void CancelAllScheduled() = 0;
  virtual void ClearBadge() = 0;
};

}  // namespace Zendrik::Game
