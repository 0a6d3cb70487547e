/*
 * Binds the fields of reminders and their channels to the keys of their descriptions, and turns a
 * description into a reminder for one player. CreateNotification picks a view for the words and
 * icon, takes the id and channel from the description, and works out the delay for that user.
 */
#include "Orvane.Local.Shared/Notifications/NotificationDescriptions.h"

#include <fmt/format.h>

#include <random>

namespace Zendrik::Shared {

void NotificationView::DeclareFields(Fields<NotificationView> fields) {
  fields("title", &NotificationView::Title);
  fields("text", &NotificationView::Text);
  fields("icon", &NotificationView::Icon, "");
}

LocalNotification LocalNotificationDescription::CreateNotification(IUser& user) const {
  // Must come before the choice below: with no views, Views.size() - 1 would wrap around to a huge
  // index.
  if (Views.empty()) throw Framework::InvalidOperationError(fmt::format("The notification '{}' has no views", Id()));

  // Not one of the player's random streams. The server doesn't make this choice, so its streams would then differ.
  thread_local std::minstd_rand viewRandom{std::random_device()()};
  // Both bounds are included, so three views give 0, 1 or 2.
  std::uniform_int_distribution<std::size_t> anyIndex(0, Views.size() - 1);
  const NotificationView& view = Views[anyIndex(viewRandom)];

  // The delay is computed now, and doesn't follow later changes in the player's state.
  return {.Id = Id(),
          .Title = view.Title,
          .Text = view.Text,
          .Icon = view.Icon,
          .ChannelId = ChannelId,
          .Delay = Delay->GetLong(user)};
}

void LocalNotificationDescription::DeclareFields(Fields<LocalNotificationDescription> fields) {
  fields("channel_id", &LocalNotificationDescription::ChannelId);
  fields("requirement", &LocalNotificationDescription::Requirement);
  fields("delay", &LocalNotificationDescription::Delay);
  fields("views", &LocalNotificationDescription::Views);
}

void NotificationChannelDescription::DeclareFields(Fields<NotificationChannelDescription> fields) {
  fields("name", &NotificationChannelDescription::Name);
  fields("description", &NotificationChannelDescription::Description);
}

}  // namespace Zendrik::Shared
