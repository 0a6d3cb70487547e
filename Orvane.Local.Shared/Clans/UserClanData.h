#pragma once

#include "Orvane.Local.Shared/Clans/ClanInfoData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

// The request comes from the player, or from a clan that invites them.
struct UserClanRequestData : CompositeData {
  Child<ClanInfoData> ClanInfo{*this, "clan_info"};
  LongData ExpiredTs{*this, "expired_ts", 0, MaxLong};
  BoolData Viewed{*this, "viewed"};
};

// In Requests and Invites, the key is the id of the clan.
struct UserClanData : CompositeData {
  Child<ClanSmallInfoData> CurrentClan{*this, "current_clan"};
  DictionaryData<std::string, UserClanRequestData> Requests{*this, "requests", ClanDescription::RequestSlots, {36}};
  DictionaryData<std::string, UserClanRequestData> Invites{*this, "invites", ClanDescription::InviteSlots, {36}};
};

}  // namespace Zendrik::Shared
