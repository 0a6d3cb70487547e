#pragma once

#include <optional>
#include <string_view>

#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"

namespace Zendrik::Shared {

struct MailData : CompositeData {
  BoolData IsRead{*this, "is_read"};
  LongData Ts{*this, "ts", 0, MaxLong};  // when it was sent, in milliseconds
  LongData ID{*this, "id", MinLong, MaxLong, MinLong};
};

// A mail about something that another player has done.
struct MailWithUserData : MailData {
  PublicId PlayerId{*this, "user_id"};
  UserName Name{*this, "name"};
  UserAvatar Avatar{*this, "avatar"};

  virtual std::string_view IconID() const = 0;
};

// Tells the player that somebody has robbed them in a heist.
struct HeistMailData : MailWithUserData {
  ListData<HeistedCounterData> HeistedCounters{*this, "heisted_counters", 4};  // what was taken

  std::string_view IconID() const override { return "heist_action"; }
};
// Tells the player that somebody has tried to rob them in a heist, but has taken nothing.
struct HeistWithoutLossMailData : HeistMailData {
  std::string_view IconID() const override { return "heist_without_loss_action"; }
};
// Tells the player that somebody has raided their base, and failed.
struct FailedRaidMailData : MailWithUserData {
  std::string_view IconID() const override { return "failed_raid_action"; }
};
// Tells the player that somebody has raided their base, and damaged it.
struct SuccessRaidMailData : MailWithUserData {
  std::string_view IconID() const override { return "success_raid_action"; }
};
// Tells the player that they have won a fight against another player.
struct PvpWinMailData : MailWithUserData {
  std::string_view IconID() const override { return "pvp_win_action"; }
};
// Tells the player that they have lost a fight against another player.
struct PvpLoseMailData : MailWithUserData {
  std::string_view IconID() const override { return "pvp_lose_action"; }
};
// Tells the player that they and another player have greeted each other instead of fighting, and shared the prize.
struct PvpDealMailData : MailWithUserData {
  std::string_view IconID() const override { return "pvp_deal_action"; }
};
// Tells the player that they have a new friend.
struct FriendNewMailData : MailWithUserData {
  std::string_view IconID() const override { return "new_friend_action"; }
};

// A mail with something that the player can collect.
struct CollectableMailData : MailData {
  BoolData IsCollected{*this, "is_collected"};
};

// A gift from a friend.
struct RewardMailData : CollectableMailData {
  Shared::PublicId PublicId{*this, "public_id"};
  ByteArrayData RewardBytes{*this, "reward_bytes", MaxInt};  // the reward, in the binary format of the configuration
  UserName FriendName{*this, "name"};
  UserAvatar FriendAvatar{*this, "avatar"};

  // Returns the gift, or null if there is none, or if this version of the game doesn't know it.
  const RewardPointer& Reward() const;

 private:
  void ForgetReward() { _reward.reset(); }

  mutable std::optional<RewardPointer> _reward;  // what Reward returned last, so that it needn't read the bytes again
  // When the server removes a mail, those behind it move up: this object is then filled with another mail. So the
  // reward has to be read again whenever the bytes change.
  Framework::Subscription _bytesChanged =
      RewardBytes.Changed.Listen(Framework::On<&RewardMailData::ForgetReward>(this));
};

}  // namespace Zendrik::Shared
