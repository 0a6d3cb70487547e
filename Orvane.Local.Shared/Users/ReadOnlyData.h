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

// The player whom the server has chosen as the target of a heist.
struct HeistUserClientData : OwningData {
  explicit HeistUserClientData(const Metadata& metadata);

  Shared::UserInfoData& UserInfoData;
  ListData<HeistBuildingData>& Buildings;
  ReferenceData<BuilderDescription>& Builder;
};

// The part of a player's state that the server writes, because it comes from other players or from its own books. It
// keeps the client's copy current by pushing images and deltas of it.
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
  ListData<StringData>& FCMTokens;
  StringData& Language;
  StringData& Platform;
  StringData& FirstVersion;
};

}  // namespace Zendrik::Shared
