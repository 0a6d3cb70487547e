#include "LocalServer/Players/Mail.h"

#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

// Stored for each player: the number of their last mail.
struct MailIds {
  static constexpr const char* RecordName = "mail_ids";
  std::int64_t Last = 0;
  static constexpr Framework::Members<&MailIds::Last> DeclareFields;
};

// The mails are all of one kind, the oldest first.
bool TryMakeRoom(ListData<MailData>& mails) {
  if (mails.Count() < MailboxSharedData::MaxMailsOfKind) return true;

  for (int i = 0; i < mails.Count(); ++i) {
    const auto* const gift = dynamic_cast<const CollectableMailData*>(&mails[i]);
    const bool isUncollected = gift && !gift->IsCollected.Value();
    if (!isUncollected) {
      mails.RemoveAt(i);
      return true;
    }
  }
  return false;
}

}  // namespace

// A MailBuilder stands for a kind of mail, such as FriendNew. The caller fills in what a mail of this kind says.
MailData* AddMail(Player& to, const MailBuilder& kind, std::int64_t time) {
  ListData<MailData>& mails = to.State().ReadOnly().Mailbox.Mails[kind];
  if (!TryMakeRoom(mails)) return nullptr;

  std::int64_t& lastId = to.Record<MailIds>().Last;
  ++lastId;
  MailData& mail = mails.Add();
  mail.ID.SetValue(lastId);
  mail.Ts.SetValue(time);
  return &mail;
}

MailWithUserData& AddMailAbout(Player& to, const MailBuilder& kind, std::int64_t time, const UserInfoData& other) {
  // AddMail only returns null if the mailbox is full of gifts of this kind. News are no gifts, so there is always room.
  MailData* const added = AddMail(to, kind, time);
  auto* const mail = dynamic_cast<MailWithUserData*>(added);
  if (!mail) throw Framework::ArgumentError(kind.Id() + " is about nobody.");
  mail->PlayerId.SetValue(other.PublicId.Value());
  mail->Name.SetValue(other.Name.Value());
  mail->Avatar.SetValue(other.Avatar.Value());
  return *mail;
}

}  // namespace LocalServer
