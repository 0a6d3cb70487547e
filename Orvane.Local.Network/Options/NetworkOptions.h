#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"

namespace Network {

// How requests to the game server are queued and resent, and when the player is told that the connection is gone.
class NetworkOptions : public Engine::DataAsset {
 public:
  int RequestTryResendCount = 7;
  int RequestsQueueLimit = 100;  // more than this waiting shows the reconnection dialog
  std::int64_t ReconnectionTimeoutMs = 60000;
  int HostTimeoutMs = 3000;
  int PingTimeoutMs = 1000;
  // Types of messages that show the reconnection dialog at once when they are sent without a connection ...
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
  // ... or are a network error then.
  std::vector<std::string> ReloadRequiredRequests;

  static constexpr int MessagesMergingLimitMax = 10;

  static void DeclareFields(Framework::Fields<NetworkOptions> fields);
};

class ReconnectionDialogOptions : public Engine::DataAsset {
 public:
  int ReloadGameTimeoutSec = 12;

  static void DeclareFields(Framework::Fields<ReconnectionDialogOptions> fields);
};

}  // namespace Network
