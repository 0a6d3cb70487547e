/*
 * Packs a reward into a mail as serialized bytes, beside the giver's id, name and avatar.
 */
#include "LocalServer/Friends/Gifts.h"

#include "LocalServer/Players/Mail.h"
#include "Orvane.Local.Shared/Serialization/BinarySerializer.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace LocalServer {

void SendGift(Player& to, const Zendrik::Shared::UserInfoData& from, const Zendrik::Shared::RewardPointer& reward,
              std::int64_t time) {
  using namespace Zendrik::Shared;
  // The cast is unchecked, so the Reward builder has to make a RewardMailData; null stays null.
  auto* const gift = static_cast<RewardMailData*>(AddMail(to, MailBuilder::Enum().Reward, time));
  if (!gift) return;  // the mailbox is full

  Framework::BinaryWriteStream stream;
  Serialization::Serialize(stream, reward);
  gift->RewardBytes.SetValue(stream.ToArray());
  // By this id, Profiles.cpp finds the giver again to renew the name and avatar copied below.
  gift->PublicId.SetValue(from.PublicId.Value());
  gift->FriendName.SetValue(from.Name.Value());
  gift->FriendAvatar.SetValue(from.Avatar.Value());
}

}  // namespace LocalServer
