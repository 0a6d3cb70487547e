#pragma once

#include <optional>
#include <set>
#include <vector>

#include "Engine/Scopes/Service.h"
#include "Zendrik.Scripts/Common/Saves/ClientSaveData.h"

namespace Zendrik::Shared {
class IUser;
struct MailData;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class CommandManagerModel;
class RefusedActions;

// Stores which mails were unread when the game was paused or closed. After the next start, they don't count as new
// anymore.
class SavedUnreadMailboxData : public AnyClientSaveData {
 public:
  SavedUnreadMailboxData() : AnyClientSaveData(typeid(SavedUnreadMailboxData)) {}

  std::string_view FileName() const override;
  const std::vector<std::int64_t>& Ids() const { return _ids; }
  void SaveIds(std::vector<std::int64_t> ids);

 private:
  // An empty list is stored as null.
  void Read(std::string_view text) override;
  std::string Write() const override;

  std::vector<std::int64_t> _ids;
};

// Remembers which mails the player has read or collected. The server is told too, but it may still send a mail as
// unread before it knows.
class TimelinePanelMails : public Engine::IDisposable {
 public:
  TimelinePanelMails(Shared::IUser& user, CommandManagerModel& commands, RefusedActions& refused,
                     SavedUnreadMailboxData& saved);

  // Returns the mails, the newest first. Gifts that were collected or are empty are left out. Don't keep the pointers:
  // the next message of the server may destroy the mails.
  std::vector<Shared::MailData*> GetMails() const;
  // Mails about new friends don't count.
  bool HasUnreadMails() const;
  void MarkAsRead(std::int64_t mailId);
  // The task is completed when the server has answered. Returns nothing if the gift can't be collected, for example
  // because it already was.
  std::optional<Framework::Awaiter<>> TryClaim(std::int64_t mailId);
  // Call this when the game starts. Marks the mails as read that were already there when the game was last closed, even
  // if the player never opened them.
  void MarkSavedAsRead();
  void Dispose() override;

 private:
  Shared::MailData* Find(std::int64_t mailId) const;
  bool IsRead(const Shared::MailData& mail) const;
  void SaveToReadOnPause(bool isPaused);
  void SaveUnread();

  Shared::IUser& _user;
  CommandManagerModel& _commands;
  RefusedActions& _refused;
  SavedUnreadMailboxData& _saved;
  std::set<std::int64_t> _read, _claimed;  // ids of the mails that were read or collected in this session
  Framework::Subscription _pausing;
};

}  // namespace Zendrik::Game
