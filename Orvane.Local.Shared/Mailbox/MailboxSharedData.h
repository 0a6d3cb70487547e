#pragma once

#include <memory>
#include <vector>

#include "Orvane.Local.Shared/Mailbox/Mails.h"
#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// The order in MailBuilders is a part of the format in which the state is sent.
struct MailKindRules {
  std::unique_ptr<MailData> (*Build)();

  template <class Mail>
  static MailKindRules Of() {
    return {[]() -> std::unique_ptr<MailData> { return std::make_unique<Mail>(); }};
  }
};
using MailBuilder = StaticItem<struct MailBuilders, MailKindRules>;
struct MailBuilders : Enum<MailBuilder> {
  MailBuilder Heist{"HeistMailData", *this, MailKindRules::Of<HeistMailData>()};
  MailBuilder HeistWithoutLoss{"HeistWithoutLossMailData", *this, MailKindRules::Of<HeistWithoutLossMailData>()};
  MailBuilder FailedRaid{"FailedRaidMailData", *this, MailKindRules::Of<FailedRaidMailData>()};
  MailBuilder SuccessRaid{"SuccessRaidMailData", *this, MailKindRules::Of<SuccessRaidMailData>()};
  MailBuilder Reward{"RewardMailData", *this, MailKindRules::Of<RewardMailData>()};
  MailBuilder PvpWin{"PvpWinMailData", *this, MailKindRules::Of<PvpWinMailData>()};
  MailBuilder PvpLose{"PvpLoseMailData", *this, MailKindRules::Of<PvpLoseMailData>()};
  MailBuilder PvpDeal{"PvpDealMailData", *this, MailKindRules::Of<PvpDealMailData>()};
  MailBuilder FriendNew{"FriendNewMailData", *this, MailKindRules::Of<FriendNewMailData>()};
};

// The server adds the mails. The client marks those that the player reads or collects, without waiting for the server.
struct MailboxSharedData : CompositeData {
  static constexpr int MaxMailsOfKind = 50;

  MailboxSharedData();

  ReferenceMapData<MailBuilder, ListData<MailData>> Mails;

  // Don't keep the pointers: when the server next changes the state, the mails may be destroyed.
  std::vector<MailData*> GetMails() const;
};

}  // namespace Zendrik::Shared
