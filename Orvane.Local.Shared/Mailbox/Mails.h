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

struct HeistMailData : MailWithUserData {
  ListData<HeistedCounterData> HeistedCounters{*this, "heisted_counters", 4};  // what was taken

  std::string_view IconID() const override { return "heist_action"; }
};
struct HeistWithoutLossMailData : HeistMailData {
  std::string_view IconID() const override { return "heist_without_loss_action"; }
};
// Somebody has raided the player's base, and failed.
struct FailedRaidMailData : MailWithUserData {
  std::string_view IconID() const override { return "failed_raid_action"; }
};
struct SuccessRaidMailData : MailWithUserData {
  std::string_view IconID() const override { return "success_raid_action"; }
};
struct PvpWinMailData : MailWithUserData {
  std::string_view IconID() const override { return "pvp_win_action"; }
};
struct PvpLoseMailData : MailWithUserData {
  std::string_view IconID() const override { return "pvp_lose_action"; }
};
// The player and their opponent have greeted each other instead of fighting, and shared the prize.
struct PvpDealMailData : MailWithUserData {
  std::string_view IconID() const override { return "pvp_deal_action"; }
};
struct FriendNewMailData : MailWithUserData {
  std::string_view IconID() const override { return "new_friend_action"; }
};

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
  // When the server removes a mail, those behind it move up, so this object may be filled with another mail.
  Framework::Subscription _bytesChanged =
      RewardBytes.Changed.Listen(Framework::On<&RewardMailData::ForgetReward>(this));
};

}  // namespace Zendrik::Shared
