#pragma once

#include "Orvane.Local.Shared/Chat/ChatLeagues.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

struct ChatMessageData : CompositeData {
  Child<UserInfoData> User{*this, "user_info_data"};
  StringData Channel{*this, "channel"};
  StringData Body{*this, "body"};
  LongData Ts{*this, "ts", 0, MaxLong};  // when it was written, in ms since 1970 UTC
};

// The latest messages of the chat, which the server sends to a player who comes online.
struct ChatHistoryData : CompositeData {
  ListData<ChatMessageData> Messages{*this, "messages", 50};
  ReferenceData<ChatLeagueDescription> League{*this, "league", ChatLeagueDescription::Enum()};
};

}  // namespace Zendrik::Shared
