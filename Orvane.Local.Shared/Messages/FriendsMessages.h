#pragma once

#include "Orvane.Local.Shared/Messages/SecretData.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"

namespace Zendrik::Shared {

struct AcceptFriendsInviteRequest : UserMessage {
  PublicId UserId{*this, "user_id"};

  AcceptFriendsInviteRequest() = default;
  explicit AcceptFriendsInviteRequest(std::int64_t userId) { UserId.SetValue(userId); }

  std::string_view Type() const override { return "accept_friends_invite_request"; }
};

struct DeclineFriendsInviteRequest : UserMessage {
  PublicId UserId{*this, "user_id"};

  DeclineFriendsInviteRequest() = default;
  explicit DeclineFriendsInviteRequest(std::int64_t userId) { UserId.SetValue(userId); }

  std::string_view Type() const override { return "decline_friends_invite_request"; }
};

struct RemoveUserFromFriendsRequest : UserMessage {
  PublicId UserId{*this, "user_id"};

  RemoveUserFromFriendsRequest() = default;
  explicit RemoveUserFromFriendsRequest(std::int64_t userId) { UserId.SetValue(userId); }

  std::string_view Type() const override { return "remove_user_from_friends_request"; }
};

struct InviteUserToFriendsRequest : UserMessage {
  PublicId UserId{*this, "user_id"};
  StringData Text{*this, "message", 100};

  InviteUserToFriendsRequest() = default;
  explicit InviteUserToFriendsRequest(std::int64_t userId) { UserId.SetValue(userId); }

  std::string_view Type() const override { return "invite_user_to_friends_request"; }
};

// The server answers with a number, which becomes a part of the invitation's link.
struct CreateInvitationRequest : UserMessage {
  std::string_view Type() const override { return "create_invitation_request"; }
};

// This player has followed an invitation link. UserId is the player who sent it, and Ts the number in it.
struct InvitedRequest : UserMessage {
  PublicId UserId{*this, "user_id"};
  LongData Ts{*this, "ts", MinLong, MaxLong};

  InvitedRequest() = default;
  InvitedRequest(std::int64_t userId, std::int64_t ts) {
    UserId.SetValue(userId);
    Ts.SetValue(ts);
  }

  std::string_view Type() const override { return "invited_request"; }
};

// The player has seen the news about a friend who came by their invitation. The server can now name the next one.
struct NewInvitedFriendShowedRequest : UserMessage {
  std::string_view Type() const override { return "new_invited_friend_showed_request"; }
};

// None of the player's friends is marked as new any more.
struct ViewFriendsDataRequest : UserMessage {
  std::string_view Type() const override { return "view_friends_data_request"; }
};

struct GetFriendsRatingRequest : UserMessage {
  std::string_view Type() const override { return "get_friends_rating_request"; }
};

struct GetTopRatingRequest : UserMessage {
  std::string_view Type() const override { return "get_top_rating_request"; }
};

struct GrabFriendsFromFacebookRequest : UserMessage {
  SecretData Token{*this, "token"};  // from the sign-in to the social network

  GrabFriendsFromFacebookRequest() = default;
  explicit GrabFriendsFromFacebookRequest(std::string token) { Token.SetValue(std::move(token)); }

  std::string_view Type() const override { return "grab_friends_from_facebook_request"; }
  bool IsSaved() const override { return false; }
};

struct SendChatMessageRequest : UserMessage {
  SecretData MessageBody{*this, "message_body"};

  SendChatMessageRequest() = default;
  explicit SendChatMessageRequest(std::string messageBody) { MessageBody.SetValue(std::move(messageBody)); }

  std::string_view Type() const override { return "send_chat_message_request"; }
  bool IsSaved() const override { return false; }
};

}  // namespace Zendrik::Shared
