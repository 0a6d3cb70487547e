#pragma once

#include "LocalServer/Players/UserRoom.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"

namespace LocalServer {

// A new mail with its time and an id that none of the player's has had. Where the kind is full, the oldest goes that is
// no uncollected gift; null where all are.
Zendrik::Shared::MailData* AddMail(Player& to, const Zendrik::Shared::MailBuilder& kind, std::int64_t time);
// One of the kinds that tell what another player did.
Zendrik::Shared::MailWithUserData& AddMailAbout(Player& to, const Zendrik::Shared::MailBuilder& kind, std::int64_t time,
                                                const Zendrik::Shared::UserInfoData& other);

}  // namespace LocalServer
