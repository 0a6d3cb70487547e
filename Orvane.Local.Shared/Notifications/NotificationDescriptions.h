#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

// Reminders that the device shows while the game is in the background. The client translates their titles and texts.
namespace Zendrik::Shared {

// A reminder that the client has chosen, and asks the device to show later.
struct LocalNotification {
  std::string Id;
  std::string Title;
  std::string Text;
  std::string Icon;
  std::string ChannelId;
  std::int64_t Delay = 0;  // the device shows it this many milliseconds from now
};

// One of several ways to word a reminder.
struct NotificationView {
  std::string Title;
  std::string Text;
  std::string Icon;

  static void DeclareFields(Fields<NotificationView> fields);
};

// A reminder, such as "come_back", which is shown when the player has been away for a day.
struct LocalNotificationDescription : Description {
  using Description::Description;

  std::string ChannelId;           // the id of a NotificationChannelDescription
  RequirementPointer Requirement;  // the reminder is only shown if this is met when the player leaves
  AmountPointer Delay;
  std::vector<NotificationView> Views;

  // Chooses one of the views at random. Doesn't check the requirement.
  LocalNotification CreateNotification(IUser& user) const;

  static void DeclareFields(Fields<LocalNotificationDescription> fields);
};

// A group of reminders that players can switch off in the settings of their device.
struct NotificationChannelDescription : Description {
  using Description::Description;

  std::string Name;
  std::string Description;

  static void DeclareFields(Fields<NotificationChannelDescription> fields);
};

}  // namespace Zendrik::Shared
