#pragma once

#include <memory>
#include <vector>

#include "Orvane.Local.Shared/Mailbox/Mails.h"
#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// A kind of mail.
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

// The server adds mails; the client marks them as read or collected ahead of its answer.
struct MailboxSharedData : CompositeData {
  static constexpr int MaxMailsOfKind = 50;

  MailboxSharedData();

  ReferenceMapData<MailBuilder, ListData<MailData>> Mails;

  // Kind after kind. They last until the next push.
  std::vector<MailData*> GetMails() const;
};

}  // namespace Zendrik::Shared
