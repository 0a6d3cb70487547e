#include "LocalServer/Friends/Friendships.h"

#include "LocalServer/AccountService.h"
#include "LocalServer/Players/Mail.h"
#include "LocalServer/Rivals/Rivals.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Messages/Cooldowns.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

constexpr int MaxFriends = 999, MaxRequests = 30;
constexpr std::size_t MaxLinks = 20, MaxTurnedDown = 100;
constexpr std::int64_t LinkLifetime = 7 * 86'400'000, RivalFollowsAfter = 60'000, RivalFollowsEvery = 86'400'000;

struct FriendLink {
  std::int64_t Stamp = 0, CreatedAt = 0;

  static constexpr Framework::Members<&FriendLink::Stamp, &FriendLink::CreatedAt> DeclareFields{};
};

struct Invitations {
  static constexpr const char* RecordName = "invitations";
  std::vector<FriendLink> Links;  // the latest
  std::int64_t LinksMade = 0;
  std::vector<std::int64_t> Invitees;     // who has been counted, or was a friend already
  std::vector<std::int64_t> Unannounced;  // the first of them stands in the state
  std::int64_t RivalFollowsAt = 0, RivalFollowedAt = 0;
  std::vector<std::int64_t> TurnedDown;  // the latest, who don't come back by themselves

  using Self = Invitations;
  static constexpr Framework::Members<&Self::Links, &Self::LinksMade, &Self::Invitees, &Self::Unannounced,
                                      &Self::RivalFollowsAt, &Self::RivalFollowedAt, &Self::TurnedDown>
      DeclareFields{};
};

struct FriendImports {
  static constexpr const char* RecordName = "friend_imports";
  std::int64_t LastAt = 0;

  static constexpr Framework::Members<&FriendImports::LastAt> DeclareFields{};
};

void NameFirstUnannounced(Player& player) {
  const std::vector<std::int64_t>& waiting = player.Peek<Invitations>().Unannounced;
  FriendsOf(player).NewInvitedFriend.SetValue(waiting.empty() ? 0 : waiting.front());
}

void TurnDown(Player& player, std::int64_t otherId) {
  std::vector<std::int64_t>& turnedDown = player.Record<Invitations>().TurnedDown;
  if (turnedDown.size() == MaxTurnedDown) turnedDown.erase(turnedDown.begin());
  turnedDown.push_back(otherId);
}

void DropRequests(Player& player, std::int64_t otherId) {
  UserFriendsSharedData& friends = FriendsOf(player);
  for (auto* requests : {&friends.SentInvites, &friends.ReceivedInvites, &friends.Suggestions})
    requests->Remove(otherId);
}

bool TryAddFriend(UserRoom& room, Player& player, std::int64_t otherId) {
  auto& friends = FriendsOf(player).Friends;
  DropRequests(player, otherId);
  if (friends.ContainsKey(otherId)) return true;
  if (friends.Count() == MaxFriends) return false;
  UserInfoData& card = friends.Add(otherId).User;
  if (!room.TryWriteCard(otherId, card)) return false;
  AddMailAbout(player, MailBuilder::Enum().FriendNew, room.Now(), card);
  return true;
}

bool TryRemoveFriend(Player& player, std::int64_t otherId) {
  if (!FriendsOf(player).Friends.Remove(otherId)) return false;
  std::erase(player.Record<Invitations>().Unannounced, otherId);
  NameFirstUnannounced(player);
  return true;
}

const Joins<Friendships> services;

}  // namespace

UserFriendsSharedData& FriendsOf(const Player& player) {
  return player.State().ReadOnly().UserFriends;
}

Friendships::Friendships(UserRoom& room) : Feature(room) {
  Answer(&Friendships::Ask);
  Answer(&Friendships::Accept);
  Answer(&Friendships::Decline);
  Answer(&Friendships::Remove);
  Answer(&Friendships::View);
  Answer(&Friendships::CreateInvitation);
  Answer(&Friendships::FollowLink);
  Answer(&Friendships::NameNextInvitee);
  Answer(&Friendships::Import);
}

// Only somebody who was suggested. A rival says yes at once, and so has one who had asked meanwhile.
Reply Friendships::Ask(Player& player, const InviteUserToFriendsRequest& message) {
  const std::int64_t id = message.UserId.Value();
  const bool hasAsked = FriendsOf(player).ReceivedInvites.ContainsKey(id);
  if (!FriendsOf(player).Suggestions.Remove(id) && !hasAsked) return Replies::Error();
  Player* const other = Room.Find(id);
  if (!other || hasAsked) return Agree(player, id);
  const auto write = [this](auto& requests, std::int64_t about) {
    if (requests.ContainsKey(about)) return true;
    if (requests.Count() == MaxRequests) return false;
    FriendRequestSharedData& request = requests.Add(about);
    request.CreatedTs.SetValue(Room.Now());
    return Room.TryWriteCard(about, request.User);
  };
  FriendsOf(*other).Suggestions.Remove(player.PublicId());
  const bool isAsked =
      write(FriendsOf(player).SentInvites, id) && write(FriendsOf(*other).ReceivedInvites, player.PublicId());
  return isAsked ? Replies::Ok() : Replies::Error();
}

Reply Friendships::Accept(Player& player, const AcceptFriendsInviteRequest& message) {
  const std::int64_t id = message.UserId.Value();
  return FriendsOf(player).ReceivedInvites.ContainsKey(id) ? Agree(player, id) : Replies::Error();
}

Reply Friendships::Decline(Player& player, const DeclineFriendsInviteRequest& message) {
  const std::int64_t id = message.UserId.Value();
  const bool wasSuggested = FriendsOf(player).Suggestions.Remove(id);
  if (!wasSuggested && !FriendsOf(player).ReceivedInvites.Remove(id)) return Replies::Error();
  TurnDown(player, id);
  if (wasSuggested) return Replies::Ok();
  if (Player* const other = Room.Find(id)) DropRequests(*other, player.PublicId());
  return Replies::Ok();
}

Reply Friendships::Remove(Player& player, const RemoveUserFromFriendsRequest& message) {
  if (!TryRemoveFriend(player, message.UserId.Value())) return Replies::Error();
  TurnDown(player, message.UserId.Value());
  if (Player* const other = Room.Find(message.UserId.Value())) TryRemoveFriend(*other, player.PublicId());
  return Replies::Ok();
}

Reply Friendships::View(Player& player, const ViewFriendsDataRequest&) {
  for (const auto& [id, known] : FriendsOf(player).Friends) known.Viewed.SetValue(true);
  return Replies::Ok();
}

// A public id is no secret, so the stamp is no time that could be guessed.
Reply Friendships::CreateInvitation(Player& player, const CreateInvitationRequest&) {
  auto& invitations = player.Record<Invitations>();
  const auto stamp = static_cast<std::int64_t>(Room.Luck("link", player.PublicId(), ++invitations.LinksMade)() >> 1);
  if (invitations.Links.size() == MaxLinks) invitations.Links.erase(invitations.Links.begin());
  invitations.Links.push_back({stamp, Room.Now()});
  if (invitations.RivalFollowsAt == 0 && Room.Now() >= invitations.RivalFollowedAt + RivalFollowsEvery) {
    invitations.RivalFollowsAt = Room.Now() + RivalFollowsAfter;
  }
  return Framework::Right(Framework::LongValue(stamp));
}

Reply Friendships::FollowLink(Player& player, const InvitedRequest& message) {
  Player* const inviter = Room.Find(message.UserId.Value());
  if (inviter == &player) return Replies::Error();
  const auto isThatLink = [&](const FriendLink& link) {
    return link.Stamp == message.Ts.Value() && Room.Now() < link.CreatedAt + LinkLifetime;
  };
  if (!inviter || std::ranges::none_of(inviter->Peek<Invitations>().Links, isThatLink)) {
    return Framework::Left(Framework::StringValue("link_not_found"));
  }
  return TryWelcome(*inviter, player.PublicId()) ? Replies::Ok() : Replies::Error();
}

Reply Friendships::NameNextInvitee(Player& player, const NewInvitedFriendShowedRequest&) {
  std::erase(player.Record<Invitations>().Unannounced, FriendsOf(player).NewInvitedFriend.Value());
  NameFirstUnannounced(player);
  return Replies::Ok();
}

// There is no network to ask: at the first import, two rivals turn out to be the player's friends there.
Reply Friendships::Import(Player& player, const GrabFriendsFromFacebookRequest&) {
  if (!Room.Accounts().IsBound(player.Uid())) return Replies::Error();
  // Nobody becomes a friend of whoever doesn't know yet what friends are for.
  if (player.State().GetCounter("friends_open").Amount() == 0) return Replies::Ok();
  const std::int64_t lastAt = player.Peek<FriendImports>().LastAt;
  if (const std::int64_t left = lastAt + CooldownDescription::Enum().GrabFriendsRequest.CooldownTime - Room.Now();
      left > 0) {
    return Framework::Left(Framework::DictionaryValue({{"time_left", Framework::LongValue(left)}}));
  }
  player.Record<FriendImports>().LastAt = Room.Now();
  if (lastAt == 0) {
    for (int i = 0; i < 2; ++i) {
      if (const std::int64_t rival = FindStranger(player)) TryBefriend(player, rival);
    }
    return Replies::Ok();
  }
  // Somebody whom they know has begun to play since then.
  constexpr int mostSuggestions = 8;
  auto& suggestions = FriendsOf(player).Suggestions;
  const std::int64_t found = suggestions.Count() < mostSuggestions ? FindStranger(player) : 0;
  if (found) {
    FriendRequestSharedData& suggestion = suggestions.Add(found);
    Room.TryWriteCard(found, suggestion.User);
    suggestion.CreatedTs.SetValue(Room.Now());
  }
  return Replies::Ok();
}

std::int64_t Friendships::OnPlayerTick(Player& player) {
  const std::int64_t due = player.Peek<Invitations>().RivalFollowsAt;
  if (due == 0) return NeverTs;
  if (Room.Now() < due) return due;
  player.Record<Invitations>().RivalFollowsAt = 0;
  player.Record<Invitations>().RivalFollowedAt = due;
  if (const std::int64_t rival = FindStranger(player)) TryWelcome(player, rival);
  return NeverTs;
}

bool Friendships::IsStranger(const Player& player, std::int64_t otherId) {
  const UserFriendsSharedData& friends = FriendsOf(player);
  return !friends.Friends.ContainsKey(otherId) && !friends.ReceivedInvites.ContainsKey(otherId) &&
         !friends.SentInvites.ContainsKey(otherId) && !friends.Suggestions.ContainsKey(otherId) &&
         std::ranges::count(player.Peek<Invitations>().TurnedDown, otherId) == 0;
}

std::int64_t Friendships::FindStranger(Player& player) const {
  std::mt19937_64 luck = Room.Luck("stranger", player.PublicId(), Room.Now() / 3'600'000);
  const Rival* const found = FindRivalNear(PowerOf(player.State()), luck,
                                           [&](const Rival& rival) { return IsStranger(player, rival.PublicId); });
  return found ? found->PublicId : 0;
}

Reply Friendships::Agree(Player& player, std::int64_t otherId) {
  if (!TryBefriend(player, otherId)) return Replies::Error();
  FriendsOf(player).Friends[otherId].Viewed.SetValue(true);
  return Replies::Ok();
}

bool Friendships::TryBefriend(Player& player, std::int64_t otherId) {
  Player* const other = Room.Find(otherId);
  return TryAddFriend(Room, player, otherId) && (!other || TryAddFriend(Room, *other, player.PublicId()));
}

bool Friendships::TryWelcome(Player& inviter, std::int64_t inviteeId) {
  const bool wasFriend = FriendsOf(inviter).Friends.ContainsKey(inviteeId);
  if (!TryBefriend(inviter, inviteeId)) return false;
  auto& invitations = inviter.Record<Invitations>();
  if (std::ranges::count(invitations.Invitees, inviteeId) > 0) return true;
  invitations.Invitees.push_back(inviteeId);
  if (wasFriend) return true;
  invitations.Unannounced.push_back(inviteeId);
  invitations.RivalFollowsAt = 0;
  NameFirstUnannounced(inviter);
  LongData& count = inviter.State().ReadOnly().Statistics[UserStatisticDescription::Enum().InvitedFriendsCount];
  count.SetValue(count.Value() + 1);
  return true;
}

}  // namespace LocalServer
