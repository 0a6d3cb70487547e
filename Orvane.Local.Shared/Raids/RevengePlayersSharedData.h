#pragma once

#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

// Somebody whom the player may pay back for a raid.
struct RevengePlayerStateData : CompositeData {
  Child<UserInfoData> UserInfo{*this, "user_info"};
  LongData ExpiredTs{*this, "expired_ts", MinLong, MaxLong};
  LongData UpdatedTs{*this, "updated_ts", MinLong, MaxLong};
};

struct RevengePlayersSharedData : ListData<RevengePlayerStateData> {
  RevengePlayersSharedData() : ListData(100) {}
};

}  // namespace Zendrik::Shared
