#pragma once

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/OwningData.h"
#include "Orvane.Local.Shared/Users/ServerEventsData.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"

namespace Zendrik::Shared {

struct HeistBuildingData;
struct HeistedEventData;
struct MailboxSharedData;
struct PvpCombatClientData;
struct PvpCombatResultData;
struct RaidData;
struct RaidedEventData;
struct RevengePlayersSharedData;
struct TournamentData;
struct TournamentWinRateData;
struct UserFriendsSharedData;
struct UserInfoData;

// The player whom the server has chosen for the next heist, and what their base looks like.
struct HeistUserClientData : OwningData {
  explicit HeistUserClientData(const Metadata& metadata);

  Shared::UserInfoData& UserInfoData;
  ListData<HeistBuildingData>& Buildings;
  ReferenceData<BuilderDescription>& Builder;
};

// The server writes this part of a player's state, and sends each change to the client. The client only changes a few
// things here by itself: for example, it marks a mail as collected.
struct ReadOnlyData : OwningData {
  explicit ReadOnlyData(const Metadata& metadata);

  UserFriendsSharedData& UserFriends;
  RevengePlayersSharedData& RevengePlayers;
  MailboxSharedData& Mailbox;
  ReferenceMapData<UserStatisticDescription, LongData>& Statistics;
  HeistUserClientData& HeistUser;
  ServerEventsData<HeistedEventData>& HeistedEvents;
  ServerEventsData<RaidedEventData>& RaidedEvents;
  PvpCombatClientData& PvpCombat;
  ServerEventsData<PvpCombatResultData>& PvpCombatResults;
  RaidData& Raid;
  ServerEventsData<TournamentData>& Tournaments;
  TournamentWinRateData& TournamentWinRate;
  ListData<StringData>& FCMTokens;  // the addresses of the player's devices, for notifications
  StringData& Language;
  StringData& Platform;
  StringData& FirstVersion;  // the version of the game with which the player began
};

}  // namespace Zendrik::Shared
