#pragma once

#include <cstdint>

#include "LocalServer/Feature.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"

namespace Zendrik::Shared {
struct UserFriendsSharedData;
}

namespace LocalServer {

// Returns the player's lists of friends, requests and suggestions.
Zendrik::Shared::UserFriendsSharedData& FriendsOf(const Player& player);

// Makes and ends friendships, by requests and by invitation links. A player's friends are other players or rivals.
class Friendships final : public Feature {
 public:
  explicit Friendships(UserRoom& room);

  // If nobody has followed the player's invitation link within a minute, a rival does, but only once a day.
  std::int64_t OnPlayerTick(Player& player) override;
  void OnSignIn(Player& player) override { OnPlayerTick(player); }

  // Returns false if the other is the player's friend, stands in their lists of requests and suggestions, or was turned
  // down by them.
  static bool IsStranger(const Player& player, std::int64_t otherId);
  // Returns the id of a rival who is a stranger and about as powerful as the player, or 0 if there is none.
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

  Reply Agree(Player& player, std::int64_t otherId);
  bool TryBefriend(Player& player, std::int64_t otherId);
  bool TryWelcome(Player& inviter, std::int64_t inviteeId);
};

}  // namespace LocalServer
