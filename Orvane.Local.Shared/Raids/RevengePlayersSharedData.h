#pragma once

#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

// Somebody who has raided or robbed the player. For some time, the player can choose to raid them in return.
struct RevengePlayerStateData : CompositeData {
  Child<UserInfoData> UserInfo{*this, "user_info"};
  LongData ExpiredTs{*this, "expired_ts", MinLong, MaxLong};  // when this offer ends
  LongData UpdatedTs{*this, "updated_ts", MinLong, MaxLong};  // when they attacked the player
};

struct RevengePlayersSharedData : ListData<RevengePlayerStateData> {
  RevengePlayersSharedData() : ListData(100) {}
};

}  // namespace Zendrik::Shared
