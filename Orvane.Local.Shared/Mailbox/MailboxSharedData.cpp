/*
 * Keeps a separate list of mails for each kind and can gather them all into one.
 */
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"

#include <vector>

#include "Orvane.Local.Shared/Mailbox/Mails.h"

namespace Zendrik::Shared {

MailboxSharedData::MailboxSharedData()
    : Mails(*this, "mails", MailBuilder::Enum(),
            [](const MailBuilder& kind) { return ListData<MailData>(MaxMailsOfKind, kind.Build); }) {}

// The mails come grouped by kind, so a caller that needs them by time must sort them.
std::vector<MailData*> MailboxSharedData::GetMails() const {
  std::vector<MailData*> mails;
  for (const auto& [kind, list] : Mails) {
    for (MailData& mail : list) mails.push_back(&mail);
  }
  return mails;
}

}  // namespace Zendrik::Shared
