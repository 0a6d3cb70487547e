#include "LocalServer/Feature.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

// Lets players read their mail and collect the gifts in it. Mails are written by Players/Mail.h.
class Mailboxes final : public Feature {
 public:
  explicit Mailboxes(UserRoom& room) : Feature(room) {
    OnMessage(&Mailboxes::Read);
    OnMessage(&Mailboxes::Collect);
  }

 private:
  static MailData* Find(const Player& player, std::int64_t id) {
    for (MailData* mail : player.State().ReadOnly().Mailbox.GetMails()) {
      if (mail->ID.Value() == id) return mail;
    }
    return nullptr;
  }

  Reply Read(Player& player, const ReadMailRequest& message) {
    MailData* const mail = Find(player, message.MailId.Value());
    if (!mail) return Replies::Error();
    mail->IsRead.SetValue(true);
    return Replies::Ok();
  }

  // The client has given the player the reward already. The server does the same, so that both have the same state.
  Reply Collect(Player& player, const CollectMailRequest& message) {
    auto* const gift = dynamic_cast<RewardMailData*>(Find(player, message.MailId.Value()));
    const bool canBeCollected = gift && !gift->IsCollected.Value() && gift->Reward();
    if (!canBeCollected) return Replies::Error();

    gift->IsCollected.SetValue(true);
    gift->Reward()->Award(player.State());
    return Replies::Ok();
  }
};

const Joins<Mailboxes> services;

}  // namespace
}  // namespace LocalServer
