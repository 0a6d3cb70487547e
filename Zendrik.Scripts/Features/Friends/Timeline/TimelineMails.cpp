#include "Zendrik.Scripts/Features/Friends/Timeline/TimelineMails.h"

#include <nlohmann/json.hpp>

#include "Engine/Application/Application.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"
#include "Zendrik.Scripts/Session/Commands/RefusedActions.h"

namespace Zendrik::Game {
namespace {

const Services<SavedUnreadMailboxData, TimelinePanelMails> services;

}  // namespace

std::string_view SavedUnreadMailboxData::FileName() const {
  return SaveExtension::SavedUnreadMailboxDataName;
}

void SavedUnreadMailboxData::SaveIds(std::vector<std::int64_t> ids) {
  const bool hasChanged = std::exchange(_ids, ids) != ids;
  if (hasChanged) Save();
}

void SavedUnreadMailboxData::Read(std::string_view text) {
  const nlohmann::json ids = nlohmann::json::parse(text).value("Ids", nlohmann::json());
  _ids = ids.is_null() ? std::vector<std::int64_t>() : ids.get<std::vector<std::int64_t>>();
}

std::string SavedUnreadMailboxData::Write() const {
  return nlohmann::json{{"Ids", _ids.empty() ? nlohmann::json() : nlohmann::json(_ids)}}.dump();
}

TimelinePanelMails::TimelinePanelMails(Shared::IUser& user, CommandManagerModel& commands, RefusedActions& refused,
                                       SavedUnreadMailboxData& saved)
    : _user(user),
      _commands(commands),
      _refused(refused),
      _saved(saved),
      _pausing(Engine::Application::Current().PauseChanged.Listen(
          Framework::On<&TimelinePanelMails::SaveToReadOnPause>(this))) {}

std::vector<Shared::MailData*> TimelinePanelMails::GetMails() const {
  std::vector<Shared::MailData*> mails = _user.ReadOnly().Mailbox.GetMails();
  std::erase_if(mails, [this](const Shared::MailData* mail) {
    const auto* const gift = dynamic_cast<const Shared::RewardMailData*>(mail);
    return gift && (gift->IsCollected.Value() || _claimed.contains(gift->ID.Value()) || !gift->Reward());
  });
  std::ranges::sort(mails, std::greater(), [](auto* mail) { return std::pair(mail->Ts.Value(), mail->ID.Value()); });
  return mails;
}

Shared::MailData* TimelinePanelMails::Find(std::int64_t mailId) const {
  for (Shared::MailData* mail : _user.ReadOnly().Mailbox.GetMails()) {
    if (mail->ID.Value() == mailId) return mail;
  }
  return nullptr;
}

// The server may not know yet what the player has read in this session, so _read has the ids of these mails.
bool TimelinePanelMails::IsRead(const Shared::MailData& mail) const {
  return mail.IsRead.Value() || _read.contains(mail.ID.Value());
}

bool TimelinePanelMails::HasUnreadMails() const {
  return std::ranges::any_of(GetMails(), [this](const Shared::MailData* mail) {
    return !IsRead(*mail) && !dynamic_cast<const Shared::FriendNewMailData*>(mail);
  });
}

void TimelinePanelMails::MarkAsRead(std::int64_t mailId) {
  Shared::MailData* const mail = Find(mailId);
  if (!mail || IsRead(*mail)) return;
  _read.insert(mailId);  // the server may send the mail as unread once more, before it knows
  mail->IsRead.SetValue(true);
  _commands.Send<Shared::ReadMailRequest>(mailId);
}

std::optional<Awaiter<>> TimelinePanelMails::TryClaim(std::int64_t mailId) {
  auto* const gift = dynamic_cast<Shared::RewardMailData*>(Find(mailId));
  if (!gift || gift->IsCollected.Value() || !gift->Reward()) return std::nullopt;
  // The server may send the same gift as a new one once more, before it knows that the player has collected it.
  const bool isFirstClaim = _claimed.insert(mailId).second;
  if (!isFirstClaim) return std::nullopt;

  // The gift may cause other messages, which must come after this one.
  const CommandModel command = _commands.Send<Shared::CollectMailRequest>(mailId, _user.Time().Now());
  gift->IsCollected.SetValue(true);
  gift->Reward()->Award(_user);
  return _refused.FollowUp("collect_mail", command);  // if the server refuses, this loads the game again
}

void TimelinePanelMails::MarkSavedAsRead() {
  for (const std::int64_t id : _saved.Ids()) MarkAsRead(id);
  _saved.SaveIds({});
}

// HasEnded is false if the game is only loaded again. If the game is paused, SaveToReadOnPause has already stored the
// unread mails.
void TimelinePanelMails::Dispose() {
  const Engine::Application& application = Engine::Application::Current();
  if (application.HasEnded() && !application.IsPaused()) SaveUnread();
}

// SaveUnread stores which mails are unread when the game ends, and the next start marks them as read. During a pause,
// the phone may close the game without notice, so they are already stored when the pause begins.
void TimelinePanelMails::SaveToReadOnPause(bool isPaused) {
  if (isPaused) {
    SaveUnread();
  } else {
    _saved.SaveIds({});  // the game goes on, so these mails stay unread
  }
}

// Called when the game is paused or ends. When it starts again, it opens the mails by itself if there are new ones. The
// player shouldn't be shown the same mails at each start, so the next start first marks these as read
// (MarkSavedAsRead). Now they stay unread, because the player may come back from a pause.
void TimelinePanelMails::SaveUnread() {
  std::vector<std::int64_t> unread;
  for (const Shared::MailData* mail : GetMails()) {
    if (!IsRead(*mail)) unread.push_back(mail->ID.Value());
  }
  _saved.SaveIds(std::move(unread));
}

}  // namespace Zendrik::Game
