#include "LocalServer/Friends/Friendships.h"

#include "LocalServer/AccountService.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "LocalServer/Players/Mail.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Messages/Cooldowns.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"

// If a message is answered with an error, the server takes back all that it has changed, for all players. So functions
// here may return false or an error when they have changed only one of two players.
namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

constexpr int MaxFriends = 999;
constexpr int MaxRequests = 30;
constexpr std::size_t MaxLinks = 100;
constexpr std::size_t MaxTurnedDown = 100;

// In milliseconds. If nobody else follows a player's invitation link, a made-up player does.
constexpr std::int64_t LinkLifetime = 7 * 86'400'000;
constexpr std::int64_t MadeUpPlayerFollowsAfter = 60'000;
constexpr std::int64_t MadeUpPlayerFollowsEvery = 86'400'000;

struct FriendLink {
  std::int64_t Stamp = 0;  // a random number in the link, so that nobody can guess it
  std::int64_t CreatedAt = 0;
  std::vector<std::int64_t> NotFor;  // former friends, who must not come back by this link

  static constexpr Framework::Members<&FriendLink::Stamp, &FriendLink::CreatedAt, &FriendLink::NotFor> DeclareFields{};
};

struct Invitations {
  static constexpr const char* RecordName = "invitations";
  std::vector<FriendLink> Links;  // the latest
  std::int64_t LinksMade = 0;
  std::vector<std::int64_t> Invitees;     // who has followed a link of the player; each is counted only once
  std::vector<std::int64_t> Unannounced;  // those of them whom the player hasn't been shown yet, the next one first
  std::int64_t RivalFollowsAt = 0;        // when a made-up player will follow the player's link; 0 if none will
  std::int64_t RivalFollowedAt = 0;       // when a made-up player did so last
  std::vector<std::int64_t> TurnedDown;   // whom the player didn't want as a friend; they are not suggested again

  using Self = Invitations;
  static constexpr Framework::Members<&Self::Links, &Self::LinksMade, &Self::Invitees, &Self::Unannounced,
                                      &Self::RivalFollowsAt, &Self::RivalFollowedAt, &Self::TurnedDown>
      DeclareFields{};
};

struct FriendImports {
  static constexpr const char* RecordName = "friend_imports";
  std::int64_t LastAt = 0;  // when the player has last looked for friends from a social network

  static constexpr Framework::Members<&FriendImports::LastAt> DeclareFields{};
};

// The player's client shows who has followed the player's invitation link, one person after the other.
void AnnounceNextInvitee(Player& player) {
  const std::vector<std::int64_t>& waiting = player.Peek<Invitations>().Unannounced;
  FriendsOf(player).NewInvitedFriend.SetValue(waiting.empty() ? 0 : waiting.front());
}

// The client has shown that this person has followed the player's invitation link, or needn't show it any more.
void StopAnnouncing(Player& player, std::int64_t inviteeId) {
  std::erase(player.Record<Invitations>().Unannounced, inviteeId);
  AnnounceNextInvitee(player);
}

void DontSuggestAgain(Player& player, std::int64_t otherId) {
  std::vector<std::int64_t>& turnedDown = player.Record<Invitations>().TurnedDown;
  if (turnedDown.size() == MaxTurnedDown) turnedDown.erase(turnedDown.begin());
  turnedDown.push_back(otherId);
}

// The invitee has followed an invitation link of the inviter, and is their friend now.
void CountInvitee(Player& inviter, std::int64_t inviteeId) {
  auto& invitations = inviter.Record<Invitations>();
  invitations.RivalFollowsAt = 0;  // no made-up player has to follow the link any more

  // The client shows one invitee after the other.
  invitations.Unannounced.push_back(inviteeId);
  AnnounceNextInvitee(inviter);

  LongData& count = inviter.State().ReadOnly().Statistics[UserStatisticDescription::Enum().InvitedFriendsCount];
  count.SetValue(count.Value() + 1);
}

// In a minute, a made-up player follows the player's new link, unless somebody else does before.
void PlanMadeUpPlayerAsInvitee(Invitations& invitations, std::int64_t now) {
  const bool isPlannedAlready = invitations.RivalFollowsAt != 0;
  const bool hasMadeUpPlayerFollowedLately = now < invitations.RivalFollowedAt + MadeUpPlayerFollowsEvery;
  if (!isPlannedAlready && !hasMadeUpPlayerFollowedLately) invitations.RivalFollowsAt = now + MadeUpPlayerFollowsAfter;
}

// `requests` are those that a player has sent or received, or the suggestions. If this returns false, the caller has to
// refuse the player's message, so that the server takes back all changes.
template <class Requests>
bool TryAddRequest(UserRoom& room, Requests& requests, std::int64_t otherId) {
  if (requests.ContainsKey(otherId)) return true;
  if (requests.Count() == MaxRequests) return false;
  FriendRequestSharedData& request = requests.Add(otherId);
  request.CreatedTs.SetValue(room.Now());
  return room.TryWriteUserInfo(otherId, request.User);  // writes the person's name, avatar and power
}

void RemoveRequests(Player& player, std::int64_t otherId) {
  UserFriendsSharedData& friends = FriendsOf(player);
  friends.SentInvites.Remove(otherId);
  friends.ReceivedInvites.Remove(otherId);
  friends.Suggestions.Remove(otherId);
}

// If this returns false, the caller has to refuse the player's message, so that the server takes back all changes.
bool TryAddFriend(UserRoom& room, Player& player, std::int64_t otherId) {
  RemoveRequests(player, otherId);  // friends don't need to ask each other any more
  auto& friends = FriendsOf(player).Friends;
  if (friends.ContainsKey(otherId)) return true;
  if (friends.Count() == MaxFriends) return false;

  UserInfoData& info = friends.Add(otherId).User;
  if (!room.TryWriteUserInfo(otherId, info)) return false;
  AddMailAbout(player, MailBuilder::Enum().FriendNew, room.Now(), info);
  return true;
}

// Ends a friendship on the player's side only.
bool TryRemoveFriend(Player& player, std::int64_t otherId) {
  if (!FriendsOf(player).Friends.Remove(otherId)) return false;

  StopAnnouncing(player, otherId);  // if the friend has only just followed the player's link
  return true;
}

const Joins<Friendships> services;

}  // namespace

UserFriendsSharedData& FriendsOf(const Player& player) {
  return player.State().ReadOnly().UserFriends;
}

Friendships::Friendships(UserRoom& room) : Feature(room) {
  OnMessage(&Friendships::Ask);
  OnMessage(&Friendships::Accept);
  OnMessage(&Friendships::Decline);
  OnMessage(&Friendships::Remove);
  OnMessage(&Friendships::View);
  OnMessage(&Friendships::CreateInvitation);
  OnMessage(&Friendships::FollowLink);
  OnMessage(&Friendships::NoteInviteeWasShown);  // an invitee is somebody who has followed the player's link
  OnMessage(&Friendships::Import);               // looks for friends from a social network
}

// Players can only ask people whom the game has suggested to them, and those who have asked them.
Reply Friendships::Ask(Player& player, const InviteUserToFriendsRequest& message) {
  const std::int64_t id = message.UserId.Value();
  const bool hasOtherAsked = FriendsOf(player).ReceivedInvites.ContainsKey(id);
  const bool wasSuggested = FriendsOf(player).Suggestions.Remove(id);  // false if the person wasn't in the list
  if (!wasSuggested && !hasOtherAsked) return Replies::Error();

  // Made-up players agree at once. Somebody who has asked the player before has agreed already.
  Player* const other = Room.Find(id);  // null for a made-up player
  const bool isAgreed = !other || hasOtherAsked;
  if (isAgreed) return Agree(player, id);

  // If the other one's list is full, the error makes the server take back all that was changed here.
  FriendsOf(*other).Suggestions.Remove(player.PublicId());
  MakeRoomForRequest(player);
  const bool isAsked = TryAddRequest(Room, FriendsOf(player).SentInvites, id) &&
                       TryAddRequest(Room, FriendsOf(*other).ReceivedInvites, player.PublicId());
  return isAsked ? Replies::Ok() : Replies::Error();
}

// Some people never answer. If the player waits for too many, the oldest request is taken back.
void Friendships::MakeRoomForRequest(Player& player) {
  const auto& requests = FriendsOf(player).SentInvites;
  if (requests.Count() < MaxRequests) return;
  std::pair oldest(NeverTs, std::int64_t{0});  // when it was sent, and to whom
  for (const auto& [id, request] : requests) oldest = std::min(oldest, std::pair(request.CreatedTs.Value(), id));
  RemoveRequests(player, oldest.second);
  if (Player* const asked = Room.Find(oldest.second)) RemoveRequests(*asked, player.PublicId());
}

Reply Friendships::Accept(Player& player, const AcceptFriendsInviteRequest& message) {
  const std::int64_t id = message.UserId.Value();
  return FriendsOf(player).ReceivedInvites.ContainsKey(id) ? Agree(player, id) : Replies::Error();
}

// Declines somebody who has asked the player, or whom the game has suggested.
Reply Friendships::Decline(Player& player, const DeclineFriendsInviteRequest& message) {
  const std::int64_t id = message.UserId.Value();
  const bool wasSuggested = FriendsOf(player).Suggestions.Remove(id);
  const bool hasAsked = !wasSuggested && FriendsOf(player).ReceivedInvites.Remove(id);
  if (!wasSuggested && !hasAsked) return Replies::Error();
  DontSuggestAgain(player, id);

  // If another player has asked, that player's lists have the request, too. Made-up players have no lists.
  Player* const other = hasAsked ? Room.Find(id) : nullptr;
  if (other) RemoveRequests(*other, player.PublicId());
  return Replies::Ok();
}

Reply Friendships::Remove(Player& player, const RemoveUserFromFriendsRequest& message) {
  const std::int64_t id = message.UserId.Value();
  if (!TryRemoveFriend(player, id)) return Replies::Error();
  DontSuggestAgain(player, id);
  for (FriendLink& link : player.Record<Invitations>().Links) link.NotFor.push_back(id);
  if (Player* const other = Room.Find(id)) TryRemoveFriend(*other, player.PublicId());
  return Replies::Ok();
}

// The client marks friends as new until the player has seen them in the list.
Reply Friendships::View(Player& player, const ViewFriendsDataRequest&) {
  for (const auto& [id, known] : FriendsOf(player).Friends) known.Viewed.SetValue(true);
  return Replies::Ok();
}

// The reply is the link's stamp, a random number from which the client makes the link.
Reply Friendships::CreateInvitation(Player& player, const CreateInvitationRequest&) {
  auto& invitations = player.Record<Invitations>();
  ++invitations.LinksMade;
  const std::uint64_t random = Room.Luck("link", player.PublicId(), invitations.LinksMade)();
  const auto stamp = static_cast<std::int64_t>(random >> 1);  // never negative
  if (invitations.Links.size() == MaxLinks) invitations.Links.erase(invitations.Links.begin());
  invitations.Links.push_back({.Stamp = stamp, .CreatedAt = Room.Now(), .NotFor = {}});

  PlanMadeUpPlayerAsInvitee(invitations, Room.Now());  // a made-up player follows the link if nobody else does
  return Framework::Right(Framework::LongValue(stamp));
}

// The player has followed another player's invitation link.
Reply Friendships::FollowLink(Player& player, const InvitedRequest& message) {
  Player* const inviter = Room.Find(message.UserId.Value());
  if (inviter == &player) return Replies::Error();

  // The message holds the stamp from the link, in its field `Ts`.
  const auto isThisLink = [&](const FriendLink& link) {
    const bool isOver = Room.Now() >= link.CreatedAt + LinkLifetime;
    const bool isForPlayer = std::ranges::count(link.NotFor, player.PublicId()) == 0;
    return link.Stamp == message.Ts.Value() && !isOver && isForPlayer;
  };
  const bool isLinkKnown = inviter && std::ranges::any_of(inviter->Peek<Invitations>().Links, isThisLink);
  if (!isLinkKnown) return Framework::Left(Framework::StringValue("link_not_found"));
  return TryWelcome(*inviter, player.PublicId()) ? Replies::Ok() : Replies::Error();
}

// The client has shown who has followed the player's link (NewInvitedFriend), and is told of the next one.
Reply Friendships::NoteInviteeWasShown(Player& player, const NewInvitedFriendShowedRequest&) {
  StopAnnouncing(player, FriendsOf(player).NewInvitedFriend.Value());
  return Replies::Ok();
}

// The server can't ask the social network, so it pretends that some made-up players are the player's friends there.
Reply Friendships::Import(Player& player, const GrabFriendsFromFacebookRequest&) {
  const bool hasSocialNetwork = Room.Accounts().IsBound(player.Uid());
  if (!hasSocialNetwork) return Replies::Error();
  const bool canHaveFriends = player.State().GetCounter("friends_open").Amount() > 0;
  if (!canHaveFriends) return Replies::Ok();

  const std::int64_t lastAt = player.Peek<FriendImports>().LastAt;
  const std::int64_t timeLeft = lastAt + CooldownDescription::Enum().GrabFriendsRequest.CooldownTime - Room.Now();
  if (timeLeft > 0) {
    return Framework::Left(Framework::DictionaryValue({{"time_left", Framework::LongValue(timeLeft)}}));
  }
  player.Record<FriendImports>().LastAt = Room.Now();

  const bool isFirstImport = lastAt == 0;
  if (isFirstImport) {
    BefriendTwoMadeUpPlayers(player);
  } else {
    SuggestMadeUpPlayer(player);
  }
  return Replies::Ok();
}

// As if two friends from the social network played already.
void Friendships::BefriendTwoMadeUpPlayers(Player& player) {
  for (int i = 0; i < 2; ++i) {
    const std::int64_t stranger = FindStranger(player);  // another one each time, because a friend is no stranger
    if (stranger != 0) TryBefriend(player, stranger);    // changes nothing if the player has too many friends
  }
}

// As if another friend from the social network had begun to play.
void Friendships::SuggestMadeUpPlayer(Player& player) {
  constexpr int maxSuggestions = 8;
  auto& suggestions = FriendsOf(player).Suggestions;
  const std::int64_t stranger = suggestions.Count() < maxSuggestions ? FindStranger(player) : 0;
  if (stranger != 0) TryAddRequest(Room, suggestions, stranger);  // can't fail: the list has room, and they exist
}

// If nobody follows a player's invitation link within a minute, a made-up player does, but only once a day.
std::int64_t Friendships::OnPlayerTick(Player& player) {
  const std::int64_t plannedAt = player.Peek<Invitations>().RivalFollowsAt;
  const bool isPlanned = plannedAt != 0;
  if (!isPlanned) return NeverTs;
  if (Room.Now() < plannedAt) return plannedAt;  // when to call this function again

  player.Record<Invitations>().RivalFollowsAt = 0;
  player.Record<Invitations>().RivalFollowedAt = plannedAt;  // so that no other made-up player follows a link for a day
  const std::int64_t stranger = FindStranger(player);        // 0 if none is found
  if (stranger != 0) TryWelcome(player, stranger);
  return NeverTs;
}

bool Friendships::IsStranger(const Player& player, std::int64_t otherId) {
  const UserFriendsSharedData& friends = FriendsOf(player);
  const bool isKnown = friends.Friends.ContainsKey(otherId) || friends.ReceivedInvites.ContainsKey(otherId) ||
                       friends.SentInvites.ContainsKey(otherId) || friends.Suggestions.ContainsKey(otherId);
  return !isKnown && !HasTurnedDown(player, otherId);
}

bool Friendships::HasTurnedDown(const Player& player, std::int64_t otherId) {
  return std::ranges::count(player.Peek<Invitations>().TurnedDown, otherId) > 0;
}

// Within an hour, usually finds the same made-up player, until the player knows them.
std::int64_t Friendships::FindStranger(Player& player) const {
  constexpr std::int64_t hour = 3'600'000;
  std::mt19937_64 luck = Room.Luck("stranger", player.PublicId(), Room.Now() / hour);
  const MadeUpPlayer* const found = FindMadeUpPlayerNear(
      PowerOf(player.State()), luck, [&](const MadeUpPlayer& person) { return IsStranger(player, person.PublicId); });
  return found ? found->PublicId : 0;
}

// The player has asked or accepted the other one.
Reply Friendships::Agree(Player& player, std::int64_t otherId) {
  if (!TryBefriend(player, otherId)) return Replies::Error();
  FriendsOf(player).Friends[otherId].Viewed.SetValue(true);  // so the client needn't mark the friend as new
  return Replies::Ok();
}

// If this returns false, the caller has to refuse the player's message, so that the server takes back all changes.
bool Friendships::TryBefriend(Player& player, std::int64_t otherId) {
  if (!TryAddFriend(Room, player, otherId)) return false;
  Player* const other = Room.Find(otherId);  // null for a made-up player, who has no list of friends
  return !other || TryAddFriend(Room, *other, player.PublicId());
}

// The invitee has followed an invitation link of the inviter.
bool Friendships::TryWelcome(Player& inviter, std::int64_t inviteeId) {
  const bool wasFriend = FriendsOf(inviter).Friends.ContainsKey(inviteeId);
  if (!TryBefriend(inviter, inviteeId)) return false;  // succeeds, too, if they are friends already

  // The inviter is rewarded for new friends. So nobody counts twice, even if they end the friendship in between.
  std::vector<std::int64_t>& invitees = inviter.Record<Invitations>().Invitees;
  const bool hasFollowedBefore = std::ranges::count(invitees, inviteeId) > 0;
  if (hasFollowedBefore) return true;
  invitees.push_back(inviteeId);
  if (!wasFriend) CountInvitee(inviter, inviteeId);
  return true;
}

}  // namespace LocalServer
