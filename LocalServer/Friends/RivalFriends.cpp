/*
 * Invites, suggests friends and sends gifts to a player whose friends_open counter is not zero.
 * Sign-in and tick both go through OnPlayerTick, which compares the room's clock with the marks in
 * the player's RivalVisits and runs the steps that are due. The steps move these marks forward
 * themselves, and the tick returns the next time worth looking at.
 */
#include "LocalServer/Friends/Friendships.h"
#include "LocalServer/Friends/Gifts.h"
#include "LocalServer/Rivals/Rivals.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

struct RivalVisits {
  static constexpr const char* RecordName = "rival_friends";
  // The first is a time in milliseconds, the other two are day numbers (time divided by Day). At
  // 0, all three steps are due at the first tick that gets past the counter check.
  std::int64_t NextInvitationAt = 0, LastGiftDay = 0, LastSuggestionDay = 0;

  using Self = RivalVisits;
  static constexpr Framework::Members<&Self::NextInvitationAt, &Self::LastGiftDay, &Self::LastSuggestionDay>
      DeclareFields{};
};

// Company for one who plays alone: now and then a rival asks to be their friend, others are suggested, and each day a
// friend among them sends a gift. Days away bring no more than one day does.
class RivalFriends final : public Feature {
 public:
  explicit RivalFriends(UserRoom& room) : Feature(room) {}

  void OnSignIn(Player& player) override {
    player.Record<RivalVisits>().LastSuggestionDay = 0;  // somebody else may be here now
    OnPlayerTick(player);
  }
  std::int64_t OnPlayerTick(Player& player) override {
    if (player.State().GetCounter("friends_open").Amount() == 0) return NeverTs;
    if (Room.Now() >= player.Peek<RivalVisits>().NextInvitationAt) Invite(player);
    if (Room.Now() / Day > player.Peek<RivalVisits>().LastGiftDay) Give(player);
    if (Room.Now() / Day > player.Peek<RivalVisits>().LastSuggestionDay) Suggest(player);
    // The earlier of the next invitation and the next start of a day. At 200,000,000, the day
    // number is 2, so the new day starts at 3 * 86,400,000 = 259,200,000.
    return std::min(player.Peek<RivalVisits>().NextInvitationAt, (Room.Now() / Day + 1) * Day);
  }

 private:
  static constexpr std::int64_t Day = 86'400'000;
  static constexpr int MostInvitations = 3, MostSuggestions = 3, EnoughFriends = 12;

  void Invite(Player& player) {
    // Set before the checks below, so that an attempt without an invitation also waits eight
    // hours. Otherwise every tick would try again.
    player.Record<RivalVisits>().NextInvitationAt = Room.Now() + Day / 3;
    UserFriendsSharedData& friends = FriendsOf(player);
    if (friends.ReceivedInvites.Count() >= MostInvitations || friends.Friends.Count() >= EnoughFriends) return;
    const Rival* const rival = FindRival(Room.Get<Friendships>().FindStranger(player));
    if (!rival) return;
    FriendRequestSharedData& invitation = friends.ReceivedInvites.Add(rival->PublicId);
    rival->WriteCard(invitation.User);
    invitation.CreatedTs.SetValue(Room.Now());
  }

  // Whoever else is here comes before the rivals.
  void Suggest(Player& player) {
    player.Record<RivalVisits>().LastSuggestionDay = Room.Now() / Day;
    auto& suggestions = FriendsOf(player).Suggestions;
    const auto suggest = [&](std::int64_t id) {
      // Checked anew for each candidate, because each one added uses up a place: with two
      // suggestions there, only one more fits.
      if (id == player.PublicId() || suggestions.Count() >= MostSuggestions || !Friendships::IsStranger(player, id))
        return;
      FriendRequestSharedData& suggestion = suggestions.Add(id);
      Room.TryWriteCard(id, suggestion.User);
      suggestion.CreatedTs.SetValue(Room.Now());
    };
    for (const Player* other : Room.Online()) suggest(other->PublicId());
    for (int i = 0; i < MostSuggestions; ++i) {
      if (const std::int64_t rival = Room.Get<Friendships>().FindStranger(player)) suggest(rival);
    }
  }

  void Give(Player& player) {
    std::vector<const UserInfoData*> givers;
    for (const Rival& rival : Rivals()) {
      if (const FriendSharedData* known = FriendsOf(player).Friends.TryGetValue(rival.PublicId))
        givers.push_back(&known->User);
    }
    // Leaves LastGiftDay as it is, so a rival who becomes a friend later today can still give
    // today's gift. It also keeps the remainder below from dividing by zero.
    if (givers.empty()) return;
    // Jumps straight to today: from day 100 to day 105 is one gift, not five.
    const std::int64_t day = player.Record<RivalVisits>().LastGiftDay = Room.Now() / Day;
    SendGift(player, *givers[Room.Luck("gift", player.PublicId(), day)() % givers.size()],
             Room.Metadata().Actions.Get("friend_gift").Reward, Room.Now());
  }
};

const Joins<RivalFriends> services;

}  // namespace
}  // namespace LocalServer
