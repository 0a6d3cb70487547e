#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

// Reminders that the device shows while the game is in the background. Their texts are terms, still to be localised.
namespace Zendrik::Shared {

// What the device is asked to show.
struct LocalNotification {
  std::string Id;
  std::string Title;
  std::string Text;
  std::string Icon;
  std::string ChannelId;
  std::int64_t Delay = 0;  // in milliseconds
};

struct NotificationView {
  std::string Title;
  std::string Text;
  std::string Icon;

  static void DeclareFields(Fields<NotificationView> fields);
};

struct LocalNotificationDescription : Description {
  using Description::Description;

  std::string ChannelId;
  RequirementPointer Requirement;
  AmountPointer Delay;
  std::vector<NotificationView> Views;

  // With any of the views; the requirement is the caller's to check.
  LocalNotification CreateNotification(IUser& user) const;

  static void DeclareFields(Fields<LocalNotificationDescription> fields);
};

struct NotificationChannelDescription : Description {
  using Description::Description;

  std::string Name;
  std::string Description;

  static void DeclareFields(Fields<NotificationChannelDescription> fields);
};

}  // namespace Zendrik::Shared
