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

// Makes and ends friendships, by requests and by invitation links. A player's friends are other players, or made-up
// players.
class Friendships final : public Feature {
 public:
  explicit Friendships(UserRoom& room);

  std::int64_t OnPlayerTick(Player& player) override;
  void OnSignIn(Player& player) override { OnPlayerTick(player); }

  // A stranger can be suggested as a friend: the player doesn't know them yet, and hasn't turned them down.
  static bool IsStranger(const Player& player, std::int64_t otherId);
  // Returns whether the player has declined this person, or has ended their friendship.
  static bool HasTurnedDown(const Player& player, std::int64_t otherId);
  // Returns the id of a made-up player who is at least about as powerful as the player, or 0 if none is found.
  std::int64_t FindStranger(Player& player) const;

 private:
  Reply Ask(Player& player, const Zendrik::Shared::InviteUserToFriendsRequest& message);
  Reply Accept(Player& player, const Zendrik::Shared::AcceptFriendsInviteRequest& message);
  Reply Decline(Player& player, const Zendrik::Shared::DeclineFriendsInviteRequest& message);
  Reply Remove(Player& player, const Zendrik::Shared::RemoveUserFromFriendsRequest& message);
  Reply View(Player& player, const Zendrik::Shared::ViewFriendsDataRequest&);
  Reply CreateInvitation(Player& player, const Zendrik::Shared::CreateInvitationRequest&);
  Reply FollowLink(Player& player, const Zendrik::Shared::InvitedRequest& message);
  Reply NoteInviteeWasShown(Player& player, const Zendrik::Shared::NewInvitedFriendShowedRequest&);
  Reply Import(Player& player, const Zendrik::Shared::GrabFriendsFromFacebookRequest&);

  void BefriendTwoMadeUpPlayers(Player& player);
  void SuggestMadeUpPlayer(Player& player);
  void MakeRoomForRequest(Player& player);
  Reply Agree(Player& player, std::int64_t otherId);
  bool TryBefriend(Player& player, std::int64_t otherId);
  bool TryWelcome(Player& inviter, std::int64_t inviteeId);
};

}  // namespace LocalServer
