#pragma once

#include <cstdint>

#include "LocalServer/Feature.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"

namespace Zendrik::Shared {
struct UserFriendsSharedData;
}

namespace LocalServer {

Zendrik::Shared::UserFriendsSharedData& FriendsOf(const Player& player);

// Who is whose friend, and the links that make them so. The other of two friends is a player or a rival.
class Friendships final : public Feature {
 public:
  explicit Friendships(UserRoom& room);

  // A link that nobody has followed for a minute is followed by a rival, once a day.
  std::int64_t OnPlayerTick(Player& player) override;
  void OnSignIn(Player& player) override { OnPlayerTick(player); }

  // Neither a friend, nor anybody whom the player has in a list of requests or suggestions, or has turned down.
  static bool IsStranger(const Player& player, std::int64_t otherId);
  // A rival of about the player's power; 0 where none was found.
  std::int64_t FindStranger(Player& player) const;

 private:
  Reply Ask(Player& player, const Zendrik::Shared::InviteUserToFriendsRequest& message);
  Reply Accept(Player& player, const Zendrik::Shared::AcceptFriendsInviteRequest& message);
  Reply Decline(Player& player, const Zendrik::Shared::DeclineFriendsInviteRequest& message);
  Reply Remove(Player& player, const Zendrik::Shared::RemoveUserFromFriendsRequest& message);
  Reply View(Player& player, const Zendrik::Shared::ViewFriendsDataRequest&);
  Reply CreateInvitation(Player& player, const Zendrik::Shared::CreateInvitationRequest&);
  Reply FollowLink(Player& player, const Zendrik::Shared::InvitedRequest& message);
  Reply NameNextInvitee(Player& player, const Zendrik::Shared::NewInvitedFriendShowedRequest&);
  Reply Import(Player& player, const Zendrik::Shared::GrabFriendsFromFacebookRequest&);

  // For a player who has picked the other, and so needs no news of it.
  Reply Agree(Player& player, std::int64_t otherId);
  // False where either has no room for another friend.
  bool TryBefriend(Player& player, std::int64_t otherId);
  bool TryWelcome(Player& inviter, std::int64_t inviteeId);
};

}  // namespace LocalServer
