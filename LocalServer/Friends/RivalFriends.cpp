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
  std::int64_t NextInvitationAt = 0, LastGiftDay = 0;

  static constexpr Framework::Members<&RivalVisits::NextInvitationAt, &RivalVisits::LastGiftDay> DeclareFields{};
};

// Company for one who plays alone: now and then a rival asks to be their friend, and each day one of those sends a
// gift. Days away bring no more than one day does.
class RivalFriends final : public Feature {
 public:
  explicit RivalFriends(UserRoom& room) : Feature(room) {}

  void OnSignIn(Player& player) override { OnPlayerTick(player); }
  void OnPlayerTick(Player& player) override {
    if (player.State().GetCounter("friends_open").Amount() == 0) return;
    if (Room.Now() >= player.Peek<RivalVisits>().NextInvitationAt) Invite(player);
    if (Room.Now() / Day > player.Peek<RivalVisits>().LastGiftDay) Give(player);
  }

 private:
  static constexpr std::int64_t Day = 86'400'000;
  static constexpr int MostInvitations = 3, EnoughFriends = 12;

  void Invite(Player& player) {
    player.Record<RivalVisits>().NextInvitationAt = Room.Now() + Day / 3;
    UserFriendsSharedData& friends = FriendsOf(player);
    if (friends.ReceivedInvites.Count() >= MostInvitations || friends.Friends.Count() >= EnoughFriends) return;
    const Rival* const rival = FindRival(Room.Get<Friendships>().FindStranger(player));
    if (!rival) return;
    FriendRequestSharedData& invitation = friends.ReceivedInvites.Add(rival->PublicId);
    rival->WriteCard(invitation.User);
    invitation.CreatedTs.SetValue(Room.Now());
  }

  void Give(Player& player) {
    std::vector<const UserInfoData*> givers;
    for (const Rival& rival : Rivals()) {
      if (const FriendSharedData* known = FriendsOf(player).Friends.TryGetValue(rival.PublicId))
        givers.push_back(&known->User);
    }
    if (givers.empty()) return;
    const std::int64_t day = player.Record<RivalVisits>().LastGiftDay = Room.Now() / Day;
    SendGift(player, *givers[Room.Luck("gift", player.PublicId(), day)() % givers.size()],
             Room.Metadata().Actions.Get("friend_gift").Reward, Room.Now());
  }
};

const Joins<RivalFriends> services;

}  // namespace
}  // namespace LocalServer
