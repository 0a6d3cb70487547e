#pragma once

#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

struct FriendSharedData : CompositeData {
  Child<UserInfoData> User{*this, "user"};
  BoolData Online{*this, "online"};
  BoolData Viewed{*this, "viewed"};  // the player has seen this friend in their list
};

// Somebody who may become a friend: the player has asked them, they have asked the player, or the server suggests them.
struct FriendRequestSharedData : CompositeData {
  Child<UserInfoData> User{*this, "user_info"};
  LongData CreatedTs{*this, "created_ts", 0, MaxLong};
  BoolData Viewed{*this, "viewed"};
};

// In all four dictionaries, the key is the public id of the other player.
struct UserFriendsSharedData : CompositeData {
  DictionaryData<std::int64_t, FriendRequestSharedData> SentInvites{*this, "requests", 30, PublicId::Serializer};
  DictionaryData<std::int64_t, FriendRequestSharedData> ReceivedInvites{*this, "invites", 30, PublicId::Serializer};
  DictionaryData<std::int64_t, FriendRequestSharedData> Suggestions{*this, "suggestions", 30, PublicId::Serializer};
  DictionaryData<std::int64_t, FriendSharedData> Friends{*this, "friends", 999, PublicId::Serializer};
  LongData FriendsCacheExpiredTs{*this, "friends_cache_expired_ts", 0, MaxLong};
  // A friend who has accepted the player's invitation, but whom the client hasn't announced yet. 0 if there is none.
  PublicId NewInvitedFriend{*this, "new_invited_friend"};
};

}  // namespace Zendrik::Shared
