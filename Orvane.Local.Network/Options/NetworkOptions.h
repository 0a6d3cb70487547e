#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"

namespace Network {

// Says how requests to the game server are sent again, and when a dialog tells the player that there is no connection.
class NetworkOptions : public Engine::DataAsset {
 public:
  int RequestTryResendCount = 7;               // how often a request is sent again that gets no answer
  int RequestsQueueLimit = 100;                // the dialog is shown when more requests than this are waiting
  std::int64_t ReconnectionTimeoutMs = 60000;  // the dialog is shown this long after the connection was lost
  int HostTimeoutMs = 3000;                    // how long looking up an address may take while the game starts
  int PingTimeoutMs = 1000;                    // how long a service may take to answer there
  // Types of messages that can't wait for a connection. If one of them is sent while there is none, a dialog tells the
  // player at once that the connection is lost.
  std::vector<std::string> ReconnectRequiredRequests{"raid_data_request",
                                                     "collection_exchange_request",
                                                     "outgoing_raid_request",
                                                     "set_user_name_request",
                                                     "set_user_avatar_request",
                                                     "outgoing_heist_request",
                                                     "invite_user_to_friends_request",
                                                     "remove_user_from_friends_request",
                                                     "accept_friends_invite_request",
                                                     "decline_friends_invite_request",
                                                     "view_friends_data_request",
                                                     "grab_friends_from_facebook_request",
                                                     "create_invitation_request",
                                                     "invited_request",
                                                     "get_top_rating_request",
                                                     "get_friends_rating_request",
                                                     "intent_purchase_request",
                                                     "intent_free_product_purchase_request",
                                                     "connect_to_tournament_request",
                                                     "collect_rewards_tournament_request",
                                                     "place_tournament_request",
                                                     "users_tournament_request",
                                                     "pvp_emote_request",
                                                     "send_pvp_chat_message",
                                                     "pvp_decision_request",
                                                     "ready_for_pvp_request"};
  // Types of messages that are reported as a network error if they are sent without a connection.
  std::vector<std::string> ReloadRequiredRequests;

  static constexpr int MessagesMergingLimitMax = 10;  // at most this many requests are sent as one message

  static void DeclareFields(Framework::Fields<NetworkOptions> fields);
};

// The settings of the dialog that is shown while there is no connection.
class ReconnectionDialogOptions : public Engine::DataAsset {
 public:
  int ReloadGameTimeoutSec = 12;  // how many seconds it still waits for the connection before it gives up

  static void DeclareFields(Framework::Fields<ReconnectionDialogOptions> fields);
};

}  // namespace Network
