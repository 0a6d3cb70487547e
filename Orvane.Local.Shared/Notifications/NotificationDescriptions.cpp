#include "Orvane.Local.Shared/Notifications/NotificationDescriptions.h"

#include <fmt/format.h>

#include <random>

#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

void NotificationView::DeclareFields(Fields<NotificationView> fields) {
  fields("title", &NotificationView::Title);
  fields("text", &NotificationView::Text);
  fields("icon", &NotificationView::Icon, "");
}

LocalNotification LocalNotificationDescription::CreateNotification(IUser& user) const {
  if (Views.empty()) throw Framework::InvalidOperationError(fmt::format("The notification '{}' has no views", Id()));
  // None of the player's streams: the server knows nothing of this choice.
  thread_local std::minstd_rand viewRandom{std::random_device()()};
  const NotificationView& view = Views[std::uniform_int_distribution<std::size_t>(0, Views.size() - 1)(viewRandom)];
  return {Id(), view.Title, view.Text, view.Icon, ChannelId, Delay->GetLong(user)};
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
