#pragma once

#include "LocalServer/Players/UserRoom.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"

namespace LocalServer {

// If there are too many mails of this kind, first removes the oldest one, but never a gift that the player hasn't
// collected. Returns null if there are only such gifts.
Zendrik::Shared::MailData* AddMail(Player& to, const Zendrik::Shared::MailBuilder& kind, std::int64_t time);
// Throws an ArgumentError if this kind of mail isn't about a player.
Zendrik::Shared::MailWithUserData& AddMailAbout(Player& to, const Zendrik::Shared::MailBuilder& kind, std::int64_t time,
                                                const Zendrik::Shared::UserInfoData& other);

}  // namespace LocalServer
