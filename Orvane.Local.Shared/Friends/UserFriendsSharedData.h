#pragma once

#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

struct FriendSharedData : CompositeData {
  Child<UserInfoData> User{*this, "user"};
  BoolData Online{*this, "online"};
  BoolData Viewed{*this, "viewed"};
};

// Somebody who asks, is asked or is suggested.
struct FriendRequestSharedData : CompositeData {
  Child<UserInfoData> User{*this, "user_info"};
  LongData CreatedTs{*this, "created_ts", 0, MaxLong};
  BoolData Viewed{*this, "viewed"};
};

// The player's friends, by public id.
struct UserFriendsSharedData : CompositeData {
  DictionaryData<std::int64_t, FriendRequestSharedData> SentInvites{*this, "requests", 30, PublicId::Serializer};
  DictionaryData<std::int64_t, FriendRequestSharedData> ReceivedInvites{*this, "invites", 30, PublicId::Serializer};
  DictionaryData<std::int64_t, FriendRequestSharedData> Suggestions{*this, "suggestions", 30, PublicId::Serializer};
  DictionaryData<std::int64_t, FriendSharedData> Friends{*this, "friends", 999, PublicId::Serializer};
  LongData FriendsCacheExpiredTs{*this, "friends_cache_expired_ts", 0, MaxLong};
  PublicId NewInvitedFriend{*this, "new_invited_friend"};
};

}  // namespace Zendrik::Shared
