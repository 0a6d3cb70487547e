/*
 * Creates the children of the state that the server writes, and of the next heist's target inside
 * it. Own makes each child under its key and returns a reference, which a member keeps for good.
 * C++ runs the initializers in the order in which the header declares the members, so moving a
 * member there also moves its child. Some collections are also given a function that makes one
 * record, because that record needs something from the configuration.
 */
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RevengePlayersSharedData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

// HeistBuildingData is built from the configuration, so the list gets a function that passes it
// on. That function holds metadata by reference, so the configuration has to exist for as long as
// the list may call it. Builder refers to one of the configuration's builders, not to a record of
// the player.
HeistUserClientData::HeistUserClientData(const Metadata& metadata)
    : UserInfoData(Own<Shared::UserInfoData>("user_info_data")),
      Buildings(
          Own<ListData<HeistBuildingData>>("buildings", MaxInt, [&metadata] { return HeistBuildingData(metadata); })),
      Builder(Own<ReferenceData<BuilderDescription>>("builder", metadata.Builders.Enum())) {}

// The order of the children is a part of the format in which the state is sent.
ReadOnlyData::ReadOnlyData(const Metadata& metadata)
    : UserFriends(Own<UserFriendsSharedData>("friends")),
      RevengePlayers(Own<RevengePlayersSharedData>("revenge")),
      Mailbox(Own<MailboxSharedData>("mailbox")),
      Statistics(Own<ReferenceMapData<UserStatisticDescription, LongData>>(
          "statistics", UserStatisticDescription::Enum(),
          [](const UserStatisticDescription& statistic) { return LongData(0, statistic.MaxValue); })),
      HeistUser(Own<HeistUserClientData>("heist_user_data", metadata)),
      HeistedEvents(Own<ServerEventsData<HeistedEventData>>(
          "heisted_events", [&metadata](std::int64_t) { return HeistedEventData(metadata.Heists.Enum()); })),
      RaidedEvents(Own<ServerEventsData<RaidedEventData>>("raided_events")),
      PvpCombat(Own<PvpCombatClientData>("pvp_combat")),
      PvpCombatResults(Own<ServerEventsData<PvpCombatResultData>>("pvp_combat_results")),
      Raid(Own<RaidData>("raid", metadata)),
      Tournaments(Own<ServerEventsData<TournamentData>>(
          "tournaments", [&metadata](std::int64_t) { return TournamentData(metadata.Tournaments.Enum()); })),
      TournamentWinRate(Own<TournamentWinRateData>("tournament_win_rate_data")),
      FCMTokens(Own<ListData<StringData>>("fcm_tokens", 3)),
      Language(Own<StringData>("language")),
      Platform(Own<StringData>("platform")),
      FirstVersion(Own<StringData>("first_version")) {}

}  // namespace Zendrik::Shared
