#include "LocalServer/Friends/Friendships.h"

#include "LocalServer/AccountService.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "LocalServer/Players/Mail.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Messages/Cooldowns.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"

// Many functions here change the lists of two players, one after the other, and return false or an error if something
// goes wrong in the middle. They don't take back what they have already changed. The server does: if a message is
// answered with an error, all changes that it has made are taken back, for all players.
namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

constexpr int MaxFriends = 999;
constexpr int MaxRequests = 30;
constexpr std::size_t MaxLinks = 20;
constexpr std::size_t MaxTurnedDown = 100;

// In milliseconds: how long an invitation link can be followed, how soon a made-up player follows it if nobody else
// does, and how often a made-up player can do so.
constexpr std::int64_t LinkLifetime = 7 * 86'400'000;
constexpr std::int64_t MadeUpPlayerFollowsAfter = 60'000;
constexpr std::int64_t MadeUpPlayerFollowsEvery = 86'400'000;

// A link by which a player invites others to be their friends.
struct FriendLink {
  std::int64_t Stamp = 0;  // a random number in the link, so that nobody can guess it
  std::int64_t CreatedAt = 0;

  static constexpr Framework::Members<&FriendLink::Stamp, &FriendLink::CreatedAt> DeclareFields{};
};

// What the server stores about a player's invitations.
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

// The server stores when a player has last looked for friends from a social network.
struct FriendImports {
  static constexpr const char* RecordName = "friend_imports";
  std::int64_t LastAt = 0;

  static constexpr Framework::Members<&FriendImports::LastAt> DeclareFields{};
};

// When somebody has followed a player's invitation link, the player's client shows who it was. It shows one person
// after the other. Writes the id of the next one into the player's state, or 0 if nobody is left.
void AnnounceNextInvitee(Player& player) {
  const std::vector<std::int64_t>& waiting = player.Peek<Invitations>().Unannounced;
  FriendsOf(player).NewInvitedFriend.SetValue(waiting.empty() ? 0 : waiting.front());
}

// Called when the player's client has shown that this person has followed the player's invitation link, or doesn't need
// to show it any more. Lets the client go on with the next person who has followed the link.
void StopAnnouncing(Player& player, std::int64_t inviteeId) {
  std::erase(player.Record<Invitations>().Unannounced, inviteeId);
  AnnounceNextInvitee(player);
}

// Remembers that the player doesn't want this person as a friend, so that the person isn't suggested again.
void DontSuggestAgain(Player& player, std::int64_t otherId) {
  std::vector<std::int64_t>& turnedDown = player.Record<Invitations>().TurnedDown;
  if (turnedDown.size() == MaxTurnedDown) turnedDown.erase(turnedDown.begin());
  turnedDown.push_back(otherId);
}

// Called when somebody, the invitee, has followed a player's invitation link and is their friend now. Counts the
// invitee in the player's statistics, and lets the player's client show who it was.
void CountInvitee(Player& inviter, std::int64_t inviteeId) {
  auto& invitations = inviter.Record<Invitations>();
  // If nobody had followed the link within a minute, a made-up player would have done so. Call this off.
  invitations.RivalFollowsAt = 0;

  // The client shows one invitee after the other. So the new one waits until those before have been shown.
  invitations.Unannounced.push_back(inviteeId);
  AnnounceNextInvitee(inviter);

  LongData& count = inviter.State().ReadOnly().Statistics[UserStatisticDescription::Enum().InvitedFriendsCount];
  count.SetValue(count.Value() + 1);
}

// Called when the player has just made an invitation link. Plans that a made-up player follows the link in a minute, in
// case that nobody else does. Made-up players do this only once a day.
void PlanMadeUpPlayerAsInvitee(Invitations& invitations, std::int64_t now) {
  const bool isPlannedAlready = invitations.RivalFollowsAt != 0;
  const bool hasMadeUpPlayerFollowedLately = now < invitations.RivalFollowedAt + MadeUpPlayerFollowsEvery;
  if (!isPlannedAlready && !hasMadeUpPlayerFollowedLately) invitations.RivalFollowsAt = now + MadeUpPlayerFollowsAfter;
}

// Adds another person to one of a player's lists: the requests that the player has sent or received, or the
// suggestions. Returns false if the list is full, or if nobody has this id. The caller then has to refuse the player's
// message, so that the server takes back all changes.
template <class Requests>
bool TryAddRequest(UserRoom& room, Requests& requests, std::int64_t otherId) {
  if (requests.ContainsKey(otherId)) return true;
  if (requests.Count() == MaxRequests) return false;
  FriendRequestSharedData& request = requests.Add(otherId);
  request.CreatedTs.SetValue(room.Now());
  return room.TryWriteCard(otherId, request.User);  // writes the person's name, avatar and power
}

// Removes another person from the player's lists of requests and suggestions.
void RemoveRequests(Player& player, std::int64_t otherId) {
  UserFriendsSharedData& friends = FriendsOf(player);
  friends.SentInvites.Remove(otherId);
  friends.ReceivedInvites.Remove(otherId);
  friends.Suggestions.Remove(otherId);
}

// Adds another person to the player's friends, and sends the player a mail about it. Returns false if the player has
// too many friends, or if nobody has this id. The caller then has to refuse the player's message, so that the server
// takes back all changes.
bool TryAddFriend(UserRoom& room, Player& player, std::int64_t otherId) {
  RemoveRequests(player, otherId);  // friends don't need to ask each other any more
  auto& friends = FriendsOf(player).Friends;
  if (friends.ContainsKey(otherId)) return true;
  if (friends.Count() == MaxFriends) return false;

  UserInfoData& card = friends.Add(otherId).User;
  if (!room.TryWriteCard(otherId, card)) return false;
  AddMailAbout(player, MailBuilder::Enum().FriendNew, room.Now(), card);
  return true;
}

// Ends a friendship on the player's side: removes the other person from the player's friends. Returns false if this
// person isn't one of them.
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

// Tells the server which function answers which message. Each function's last parameter is the message.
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

// Answers a player who wants to be somebody's friend. The player can only ask people whom the game has suggested to
// them, and those who have asked the player themselves.
Reply Friendships::Ask(Player& player, const InviteUserToFriendsRequest& message) {
  const std::int64_t id = message.UserId.Value();
  const bool hasOtherAsked = FriendsOf(player).ReceivedInvites.ContainsKey(id);
  const bool wasSuggested = FriendsOf(player).Suggestions.Remove(id);  // false if the person wasn't in the list
  if (!wasSuggested && !hasOtherAsked) return Replies::Error();

  // Made-up players agree at once. Somebody who has asked the player before has agreed already.
  Player* const other = Room.Find(id);  // null for a made-up player
  const bool isAgreed = !other || hasOtherAsked;
  if (isAgreed) return Agree(player, id);

  // Let the other player see a request, and no longer a suggestion. If one of the two lists of requests is full, the
  // error makes the server take back all that was changed here.
  FriendsOf(*other).Suggestions.Remove(player.PublicId());
  const bool isAsked = TryAddRequest(Room, FriendsOf(player).SentInvites, id) &&
                       TryAddRequest(Room, FriendsOf(*other).ReceivedInvites, player.PublicId());
  return isAsked ? Replies::Ok() : Replies::Error();
}

// Answers a player who accepts somebody's request to be their friend.
Reply Friendships::Accept(Player& player, const AcceptFriendsInviteRequest& message) {
  const std::int64_t id = message.UserId.Value();
  return FriendsOf(player).ReceivedInvites.ContainsKey(id) ? Agree(player, id) : Replies::Error();
}

// Answers a player who doesn't want to be friends with somebody. That person has asked the player, or was suggested by
// the game.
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

// Answers a player who ends a friendship. Removes each of the two from the other's friends. The former friend is not
// suggested to the player again.
Reply Friendships::Remove(Player& player, const RemoveUserFromFriendsRequest& message) {
  const std::int64_t id = message.UserId.Value();
  if (!TryRemoveFriend(player, id)) return Replies::Error();
  DontSuggestAgain(player, id);
  player.Record<Invitations>().Links.clear();  // or the former friend could come back by one of them
  if (Player* const other = Room.Find(id)) TryRemoveFriend(*other, player.PublicId());
  return Replies::Ok();
}

// Notes that the player has seen their list of friends, so that the client no longer marks any as new.
Reply Friendships::View(Player& player, const ViewFriendsDataRequest&) {
  for (const auto& [id, known] : FriendsOf(player).Friends) known.Viewed.SetValue(true);
  return Replies::Ok();
}

// Answers a player who wants to invite others by a link. The reply is the link's stamp, a random number from which the
// client makes the link.
Reply Friendships::CreateInvitation(Player& player, const CreateInvitationRequest&) {
  auto& invitations = player.Record<Invitations>();
  ++invitations.LinksMade;
  const std::uint64_t random = Room.Luck("link", player.PublicId(), invitations.LinksMade)();
  const auto stamp = static_cast<std::int64_t>(random >> 1);  // never negative
  if (invitations.Links.size() == MaxLinks) invitations.Links.erase(invitations.Links.begin());
  invitations.Links.push_back({.Stamp = stamp, .CreatedAt = Room.Now()});

  PlanMadeUpPlayerAsInvitee(invitations, Room.Now());  // a made-up player follows the link if nobody else does
  return Framework::Right(Framework::LongValue(stamp));
}

// Answers a player who has opened the game by another player's invitation link. The two become friends.
Reply Friendships::FollowLink(Player& player, const InvitedRequest& message) {
  Player* const inviter = Room.Find(message.UserId.Value());
  if (inviter == &player) return Replies::Error();

  // The message holds the stamp from the link, in its field `Ts`. The inviter must have made a link with this stamp.
  const auto isThisLink = [&](const FriendLink& link) {
    const bool isOver = Room.Now() >= link.CreatedAt + LinkLifetime;
    return link.Stamp == message.Ts.Value() && !isOver;
  };
  const bool isLinkKnown = inviter && std::ranges::any_of(inviter->Peek<Invitations>().Links, isThisLink);
  if (!isLinkKnown) return Framework::Left(Framework::StringValue("link_not_found"));
  return TryWelcome(*inviter, player.PublicId()) ? Replies::Ok() : Replies::Error();
}

// Called when the player's client has shown who has followed the player's invitation link. That person's id is in
// NewInvitedFriend. Replaces it by the id of the next person who has followed the link, or by 0 if there is none.
Reply Friendships::NameNextInvitee(Player& player, const NewInvitedFriendShowedRequest&) {
  StopAnnouncing(player, FriendsOf(player).NewInvitedFriend.Value());
  return Replies::Ok();
}

// Answers a player who wants to find their friends from a social network. The server can't ask the network, so it
// pretends that some of the made-up players are the player's friends there.
Reply Friendships::Import(Player& player, const GrabFriendsFromFacebookRequest&) {
  const bool hasSocialNetwork = Room.Accounts().IsBound(player.Uid());
  if (!hasSocialNetwork) return Replies::Error();
  const bool canHaveFriends = player.State().GetCounter("friends_open").Amount() > 0;
  if (!canHaveFriends) return Replies::Ok();

  // The player can only look for friends again after some time.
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

// Called when the player looks for friends from a social network for the first time. Makes two made-up players the
// player's friends at once, unless the player has too many friends.
void Friendships::BefriendTwoMadeUpPlayers(Player& player) {
  for (int i = 0; i < 2; ++i) {
    const std::int64_t stranger = FindStranger(player);  // another one each time, because a friend is no stranger
    if (stranger != 0) TryBefriend(player, stranger);
  }
}

// Called when the player looks for friends from a social network again. Suggests one more made-up player as a friend,
// as if another friend from the network had begun to play.
void Friendships::SuggestMadeUpPlayer(Player& player) {
  constexpr int maxSuggestions = 8;
  auto& suggestions = FriendsOf(player).Suggestions;
  const std::int64_t stranger = suggestions.Count() < maxSuggestions ? FindStranger(player) : 0;
  if (stranger != 0) TryAddRequest(Room, suggestions, stranger);  // can't fail: the list has room, and they exist
}

// If nobody follows a player's invitation link within a minute, a made-up player does. Lets them do so when it is time.
// Returns when this function has to be called again.
std::int64_t Friendships::OnPlayerTick(Player& player) {
  const std::int64_t plannedAt = player.Peek<Invitations>().RivalFollowsAt;
  const bool isPlanned = plannedAt != 0;
  if (!isPlanned) return NeverTs;
  if (Room.Now() < plannedAt) return plannedAt;

  player.Record<Invitations>().RivalFollowsAt = 0;
  player.Record<Invitations>().RivalFollowedAt = plannedAt;  // so that no other made-up player follows a link for a day
  const std::int64_t stranger = FindStranger(player);        // 0 if the player knows all made-up players
  if (stranger != 0) TryWelcome(player, stranger);
  return NeverTs;
}

// Returns whether this person can be suggested to the player as a friend: the player doesn't know them yet, and hasn't
// refused them.
bool Friendships::IsStranger(const Player& player, std::int64_t otherId) {
  const UserFriendsSharedData& friends = FriendsOf(player);
  const bool isKnown = friends.Friends.ContainsKey(otherId) || friends.ReceivedInvites.ContainsKey(otherId) ||
                       friends.SentInvites.ContainsKey(otherId) || friends.Suggestions.ContainsKey(otherId);
  return !isKnown && !HasTurnedDown(player, otherId);
}

bool Friendships::HasTurnedDown(const Player& player, std::int64_t otherId) {
  return std::ranges::count(player.Peek<Invitations>().TurnedDown, otherId) > 0;
}

// Returns the id of a made-up player whom the player doesn't know yet, or 0 if there is none. Within an hour, this is
// always the same made-up player, until the player knows them.
std::int64_t Friendships::FindStranger(Player& player) const {
  constexpr std::int64_t hour = 3'600'000;
  std::mt19937_64 luck = Room.Luck("stranger", player.PublicId(), Room.Now() / hour);
  const MadeUpPlayer* const found = FindMadeUpPlayerNear(
      PowerOf(player.State()), luck, [&](const MadeUpPlayer& person) { return IsStranger(player, person.PublicId); });
  return found ? found->PublicId : 0;
}

// Makes friends of the player and somebody whom the player has asked or accepted. Answers with an error if this isn't
// possible, for example because one of them has too many friends. The player knows about this friend, so their client
// needn't mark the friend as new.
Reply Friendships::Agree(Player& player, std::int64_t otherId) {
  if (!TryBefriend(player, otherId)) return Replies::Error();
  FriendsOf(player).Friends[otherId].Viewed.SetValue(true);
  return Replies::Ok();
}

// Makes the player and another person friends: adds each to the other's list of friends. The other may be a made-up
// player, who has no such list. Returns false if one of the two has too many friends. The caller then has to refuse the
// player's message, so that the server takes back all changes.
bool Friendships::TryBefriend(Player& player, std::int64_t otherId) {
  if (!TryAddFriend(Room, player, otherId)) return false;
  Player* const other = Room.Find(otherId);  // null for a made-up player
  return !other || TryAddFriend(Room, *other, player.PublicId());
}

// Called when somebody, the invitee, has followed an invitation link of a player, the inviter. Makes them friends.
// Returns false if one of the two has too many friends.
bool Friendships::TryWelcome(Player& inviter, std::int64_t inviteeId) {
  const bool wasFriend = FriendsOf(inviter).Friends.ContainsKey(inviteeId);
  if (!TryBefriend(inviter, inviteeId)) return false;

  // The inviter is rewarded for new friends. So nobody counts twice, even if the two end their friendship and use a
  // second link.
  std::vector<std::int64_t>& invitees = inviter.Record<Invitations>().Invitees;
  const bool hasFollowedBefore = std::ranges::count(invitees, inviteeId) > 0;
  if (hasFollowedBefore) return true;
  invitees.push_back(inviteeId);
  if (!wasFriend) CountInvitee(inviter, inviteeId);
  return true;
}

}  // namespace LocalServer
