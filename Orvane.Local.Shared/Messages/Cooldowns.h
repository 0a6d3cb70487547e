/*
 * Builds a static enum of request limits, in which each entry registers itself through *this under
 * a text id, with its count and its time span. The spans are in milliseconds, so {30, 60'000}
 * means thirty requests within a minute.
 */
#pragma once

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// How often a client may send one kind of request: at most MaxExecutions within CooldownTime. Only the one of
// GrabFriendsRequest is used.
struct CooldownRules {
  std::int32_t MaxExecutions;
  std::int32_t CooldownTime;  // in milliseconds
};
using CooldownDescription = StaticItem<struct Cooldowns, CooldownRules>;
struct Cooldowns : Enum<CooldownDescription> {
  CooldownDescription ClanList{"clan_list", *this, {10, 10'000}};
  CooldownDescription ClanRating{"clan_rating", *this, {10, 10'000}};
  CooldownDescription ClanSearch{"clan_search", *this, {30, 60'000}};
  CooldownDescription ClanDetailed{"clan_detailed", *this, {30, 60'000}};
  CooldownDescription ClanRequest{"clan_request", *this, {15, 30'000}};
  CooldownDescription FriendsList{"friends_list", *this, {10, 10'000}};
  CooldownDescription FriendsSearch{"friends_search", *this, {30, 60'000}};
  CooldownDescription FriendsRequest{"friends_request", *this, {15, 10'000}};
  // The text id differs from the field's name here, as it does for GetPlayerRatingList, so a
  // search for one won't find the other.
  CooldownDescription CreateDeeplinkRequest{"friend_deeplink_request", *this, {15, 10'000}};
  CooldownDescription SearchUser{"search_user", *this, {5, 10'000}};
  CooldownDescription GetPlayerRatingList{"player_rating_list_get", *this, {3, 10'000}};
  // With a count of 1, a second request has to wait until a full minute has passed since the
  // first.
  CooldownDescription TopRatingRequest{"top_rating_request", *this, {1, 60'000}};
  CooldownDescription GrabFriendsRequest{"grab_friends_request", *this, {1, 60'000}};
};

}  // namespace Zendrik::Shared
