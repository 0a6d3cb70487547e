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

// The mails that were left unread when the game last paused or ended. A service of the root.
class SavedUnreadMailboxData : public AnyClientSaveData {
 public:
  SavedUnreadMailboxData() : AnyClientSaveData(typeid(SavedUnreadMailboxData)) {}

  std::string_view FileName() const override;
  const std::vector<std::int64_t>& Ids() const { return _ids; }
  void SaveIds(std::vector<std::int64_t> ids);

 private:
  // In the file, an empty list is null.
  void Read(std::string_view text) override;
  std::string Write() const override;

  std::vector<std::int64_t> _ids;
};

// The player's mail, by its ids. It remembers what it has asked of the server, for an image that was on its way
// meanwhile shows those mails unread and uncollected again. A service of the session.
class TimelinePanelMails : public Engine::IDisposable {
 public:
  TimelinePanelMails(Shared::IUser& user, CommandManagerModel& commands, RefusedActions& refused,
                     SavedUnreadMailboxData& saved);

  // The newest first, without gifts that are claimed or hold nothing. They last until the next push.
  std::vector<Shared::MailData*> GetMails() const;
  // The news of a new friend don't count.
  bool HasUnreadMails() const;
  void MarkAsRead(std::int64_t mailId);
  // Pays a gift at once, and completes with the server's answer; nothing for one that has been claimed.
  std::optional<Framework::Awaiter<>> TryClaim(std::int64_t mailId);
  // What the player has left unread before is no news to them.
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
  std::set<std::int64_t> _read, _claimed;
  Framework::Subscription _pausing;
};

}  // namespace Zendrik::Game
