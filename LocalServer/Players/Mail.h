#pragma once

#include "LocalServer/Players/UserRoom.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"

namespace LocalServer {

// Adds a mail to the player's mailbox, and returns it with its time and a new id. If there are too many mails of this
// kind, first removes the oldest one. But gifts that the player hasn't collected are never removed. If there are only
// such gifts, adds nothing, and returns null.
Zendrik::Shared::MailData* AddMail(Player& to, const Zendrik::Shared::MailBuilder& kind, std::int64_t time);
// Adds a mail that tells what another player has done. Throws an ArgumentError if this kind of mail isn't about a
// player.
Zendrik::Shared::MailWithUserData& AddMailAbout(Player& to, const Zendrik::Shared::MailBuilder& kind, std::int64_t time,
                                                const Zendrik::Shared::UserInfoData& other);

}  // namespace LocalServer
