#include "LocalServer/Friends/Friendships.h"
#include "LocalServer/Friends/Gifts.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

// Tells when made-up players get in touch with a player again.
struct MadeUpVisits {
  static constexpr const char* RecordName = "rival_friends";
  std::int64_t NextInvitationAt = 0;                    // when a made-up player will ask to be the player's friend
  std::int64_t LastGiftDay = 0, LastSuggestionDay = 0;  // in days since 1970

  using Self = MadeUpVisits;
  static constexpr Framework::Members<&Self::NextInvitationAt, &Self::LastGiftDay, &Self::LastSuggestionDay>
      DeclareFields{};
};

// Lets somebody who plays alone have friends, too: made-up players. Three times a day, a made-up player asks to be the
// player's friend. Each day, some people are suggested as friends, and one of the made-up players who are friends
// already sends a gift. Somebody who was away for many days finds no more than after one day.
class MadeUpFriends final : public Feature {
 public:
  explicit MadeUpFriends(UserRoom& room) : Feature(room) {}

  void OnSignIn(Player& player) override {
    // Let OnPlayerTick suggest friends again, even if it has already done so today: other players may be online now.
    player.Record<MadeUpVisits>().LastSuggestionDay = 0;
    OnPlayerTick(player);
  }

  std::int64_t OnPlayerTick(Player& player) override {
    const bool canHaveFriends = player.State().GetCounter("friends_open").Amount() > 0;
    if (!canHaveFriends) return NeverTs;

    const std::int64_t today = Room.Now() / Day;
    if (Room.Now() >= player.Peek<MadeUpVisits>().NextInvitationAt) LetMadeUpPlayerAsk(player);
    if (today > player.Peek<MadeUpVisits>().LastGiftDay) LetMadeUpPlayerGive(player, today);
    if (today > player.Peek<MadeUpVisits>().LastSuggestionDay) SuggestFriends(player, today);
    const std::int64_t tomorrowAt = (today + 1) * Day;
    return std::min(player.Peek<MadeUpVisits>().NextInvitationAt, tomorrowAt);  // when something is due again
  }

 private:
  static constexpr std::int64_t Day = 86'400'000;
  static constexpr int MaxInvitations = 3, MaxSuggestions = 3;
  static constexpr int EnoughFriends = 12;  // whoever has this many friends isn't asked by made-up players any more

  // Lets a made-up player ask to be the player's friend.
  void LetMadeUpPlayerAsk(Player& player) {
    player.Record<MadeUpVisits>().NextInvitationAt = Room.Now() + Day / 3;  // they ask up to three times a day
    UserFriendsSharedData& friends = FriendsOf(player);
    if (friends.ReceivedInvites.Count() >= MaxInvitations || friends.Friends.Count() >= EnoughFriends) return;

    const MadeUpPlayer* const person = FindMadeUpPlayer(Room.Get<Friendships>().FindStranger(player));
    if (!person) return;  // no stranger was found
    FriendRequestSharedData& invitation = friends.ReceivedInvites.Add(person->PublicId);
    person->WriteUserInfo(invitation.User);
    invitation.CreatedTs.SetValue(Room.Now());
  }

  void SuggestFriends(Player& player, std::int64_t today) {
    player.Record<MadeUpVisits>().LastSuggestionDay = today;
    auto& suggestions = FriendsOf(player).Suggestions;
    const auto suggestIfPossible = [&](std::int64_t id) {
      const bool isFull = suggestions.Count() >= MaxSuggestions;
      if (id == player.PublicId() || isFull || !Friendships::IsStranger(player, id)) return;
      FriendRequestSharedData& suggestion = suggestions.Add(id);
      Room.TryWriteUserInfo(id, suggestion.User);
      suggestion.CreatedTs.SetValue(Room.Now());
    };

    // Leave out those who have turned the player down. Otherwise, the player could ask them again and again.
    for (const Player* const other : Room.Online()) {
      if (!Friendships::HasTurnedDown(*other, player.PublicId())) suggestIfPossible(other->PublicId());
    }

    // FindStranger returns another made-up player each time, because whoever was suggested is no stranger any more.
    for (int i = 0; i < MaxSuggestions; ++i) {
      const std::int64_t stranger = Room.Get<Friendships>().FindStranger(player);  // 0 if there is none
      if (stranger != 0) suggestIfPossible(stranger);
    }
  }

  void LetMadeUpPlayerGive(Player& player, std::int64_t today) {
    std::vector<const UserInfoData*> friends;
    for (const MadeUpPlayer& person : MadeUpPlayers()) {
      const FriendSharedData* const entry = FriendsOf(player).Friends.TryGetValue(person.PublicId);
      if (entry) friends.push_back(&entry->User);
    }
    if (friends.empty()) return;  // OnPlayerTick tries it again at its next call

    player.Record<MadeUpVisits>().LastGiftDay = today;
    const UserInfoData& giver = *friends[Room.Luck("gift", player.PublicId(), today)() % friends.size()];
    SendGift(player, giver, Room.Metadata().Actions.Get("friend_gift").Reward, Room.Now());
  }
};

const Joins<MadeUpFriends> services;

}  // namespace
}  // namespace LocalServer
