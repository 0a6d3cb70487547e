#pragma once

#include <optional>
#include <string_view>

#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"

namespace Zendrik::Shared {

struct MailData : CompositeData {
  BoolData IsRead{*this, "is_read"};
  LongData Ts{*this, "ts", 0, MaxLong};
  LongData ID{*this, "id", MinLong, MaxLong, MinLong};
};

// Tells what another player did.
struct MailWithUserData : MailData {
  PublicId PlayerId{*this, "user_id"};
  UserName Name{*this, "name"};
  UserAvatar Avatar{*this, "avatar"};

  virtual std::string_view IconID() const = 0;
};

struct HeistMailData : MailWithUserData {
  ListData<HeistedCounterData> HeistedCounters{*this, "heisted_counters", 4};

  std::string_view IconID() const override { return "heist_action"; }
};
struct HeistWithoutLossMailData : HeistMailData {
  std::string_view IconID() const override { return "heist_without_loss_action"; }
};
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
struct PvpDealMailData : MailWithUserData {
  std::string_view IconID() const override { return "pvp_deal_action"; }
};
struct FriendNewMailData : MailWithUserData {
  std::string_view IconID() const override { return "new_friend_action"; }
};

struct CollectableMailData : MailData {
  BoolData IsCollected{*this, "is_collected"};
};

// A reward from a friend.
struct RewardMailData : CollectableMailData {
  Shared::PublicId PublicId{*this, "public_id"};
  ByteArrayData RewardBytes{*this, "reward_bytes", MaxInt};  // stored as in the configuration
  UserName FriendName{*this, "name"};
  UserAvatar FriendAvatar{*this, "avatar"};

  // Null when the bytes hold none.
  const RewardPointer& Reward() const;

 private:
  void ForgetReward() { _reward.reset(); }

  mutable std::optional<RewardPointer> _reward;
  // A push writes into the mails that are there: when one ahead has gone, this record becomes another mail.
  Framework::Subscription _bytesChanged =
      RewardBytes.Changed.Listen(Framework::On<&RewardMailData::ForgetReward>(this));
};

}  // namespace Zendrik::Shared
