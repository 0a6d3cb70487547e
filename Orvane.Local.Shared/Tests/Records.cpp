#include <gtest/gtest.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Chat/ChatMessages.h"
#include "Orvane.Local.Shared/Clans/ClanHistory.h"
#include "Orvane.Local.Shared/Clans/UserClanData.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Messages/Cooldowns.h"
#include "Orvane.Local.Shared/Pvp/PvpDecisions.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"

// The images are worked out by hand: they are what the server sends.
namespace Zendrik::Shared {
namespace {

using Framework::Bytes;

Bytes Image(const IData& data) {
  Framework::BinaryWriteStream stream;
  data.WriteBinary(stream);
  return stream.ToArray();
}

TEST(UserInfoData, KeepsItsFormat) {
  UserInfoData user;
  user.PublicId.SetValue(1);
  user.Clan.Tag.SetValue("XY");
  user.Set("Ann", std::nullopt, 7);
  // 63 bits of the id, the mark and 6 bits for the name, a mark for the avatar, the clan's id and its name, the mark
  // and 4 bits for its tag, 63 bits of the score.
  const Bytes image = {1, 0, 0, 0, 0, 0, 0, 0x80, 3, 0xCA, 1, 0, 0, 0, 0, 0, 'A', 'n', 'n', 'X', 'Y', 0, 0};
  EXPECT_EQ(Image(user), image);

  UserInfoData copy;
  copy.Set(user);
  EXPECT_EQ(Image(copy), image);
  copy.Reset();
  EXPECT_EQ(copy.WriteValue().ToString(), R"({"avatar":""})");
}

TEST(UserFriendsSharedData, KeepsItsFormat) {
  UserFriendsSharedData friends;
  friends.Suggestions.Add(3);
  friends.NewInvitedFriend.SetValue(1);
  // 5 bits for each of the first counts. Of the suggestion 63 bits of the key, 63 of the id, 5 for the texts, 63 of the
  // score, 63 of the time and 1. Then 10 bits for the friends' count and 63 of the time before the last id.
  Bytes image(52);
  image[1] = 0x84;  // one suggestion, and the key's lowest bit
  image[2] = 1;
  image[43] = 4;
  EXPECT_EQ(Image(friends), image);
}

TEST(ClanInfoData, KeepsItsFormat) {
  ClanInfoData clan;
  clan.JoinType.SetValue(&ClanJoinDescription::Enum().Closed);
  clan.Language.SetValue(&ClanLanguageDescription::Enum().PortugueseBR);
  clan.MembersCount.SetValue(30);
  clan.Rating.SetValue(1);
  // 4 marks of missing texts, the mark and 2 bits of the type, the mark and 4 of the language, 5 of the count, 63 of
  // the rating.
  EXPECT_EQ(Image(clan), (Bytes{0xD0, 0xD5, 3, 0, 0, 0, 0, 0, 0, 0}));
}

TEST(ClanFieldsData, KeepsItsFormat) {
  ClanFieldsData fields;
  fields.Values[ClanFieldDescription::Enum().Icon].SetValue("x");
  // 3 marks of missing texts, the mark and 10 bits of the last, 2 marks.
  EXPECT_EQ(Image(fields), (Bytes{0x18, 0, 0, 0, 0, 0, 0, 0, 'x'}));
}

TEST(UserClanData, KeepsItsFormat) {
  UserClanData user;
  UserClanRequestData& request = user.Requests.Add("c1");
  EXPECT_THROW(Image(user), Framework::ArgumentRangeError);  // a clan without members
  request.ClanInfo.MembersCount.SetValue(1);
  // 3 marks of the current clan, 4 bits of the count, 8 for the id, 6 marks and 5 bits of the clan, 63 of its rating,
  // 63 of the time, 1, and 4 of the last count.
  Bytes image(22);
  image[0] = 8;
  image[1] = 1;
  image[8] = 'c';
  image[9] = '1';
  EXPECT_EQ(Image(user), image);
}

TEST(ClanHistoryEventData, KeepsItsFormat) {
  ClanHistoryEventData history;
  ClanHistoryItemContainer& item = history.Add();
  item.Type.SetValue(4);
  auto& change = dynamic_cast<UserRankChangedHistoryData&>(item.Data());
  change.Id.SetValue(1);
  change.Rank.SetValue(&ClanRankDescription::Enum().Soldier);
  // 8 bits of the count, 31 of the type, 63 of the id and 63 of the time, a mark for the name, the mark and 2 bits of
  // the rank.
  Bytes image(22);
  image[0] = 1;
  image[1] = 4;
  image[4] = 0x80;
  image[20] = 0x40;
  image[21] = 1;
  EXPECT_EQ(Image(history), image);
}

TEST(TournamentData, KeepsItsFormat) {
  const Enum<TournamentDescription> none;
  TournamentData tournament(none);
  tournament.IsFinished.SetValue(true);
  // A mark, 63 bits of the cycle, 31 of the range, a mark, 7 bits of the place, of which there is none, 7 of the count.
  Bytes image(14);
  image[13] = 0x40;
  EXPECT_EQ(Image(tournament), image);

  UserTournamentData first, second;
  first.Points.SetValue(12);
  second.Points.SetValue(7);
  EXPECT_TRUE(first < second);
}

TEST(UserStatistics, KeepTheirFormat) {
  const UserStatistics& all = UserStatisticDescription::Enum();
  ReferenceMapData<UserStatisticDescription, LongData> statistics(
      all, [](const UserStatisticDescription& statistic) { return LongData(0, statistic.MaxValue); });
  statistics[all.IsFirstCustomizeCompleted].SetValue(1);
  statistics[all.SessionSpentEnergy].SetValue(1);
  // 63, 63, 63, 31, 31, 1, 31, 31, 63 and 63 bits.
  Bytes image(55);
  image[31] = 8;
  image[39] = 4;
  EXPECT_EQ(Image(statistics), image);
}

TEST(StaticItems, KeepTheirPlaces) {
  for (const auto& [registry, count, index, id] : {
           std::tuple<const EnumRegistry&, int, int, const char*>(ClanFieldDescription::Enum(), 4, 2, "description"),
           {ClanJoinDescription::Enum(), 3, 2, "closed"},
           {ClanLanguageDescription::Enum(), 11, 5, "pt-BR"},
           {ClanRankDescription::Enum(), 3, 1, "officer"},
           {ClanCreationResult::Enum(), 5, 4, "activate_failed"},
           {CooldownDescription::Enum(), 13, 8, "friend_deeplink_request"},
           {UserStatisticDescription::Enum(), 10, 1, "last_connection"},
           {RaidChestDescription::Enum(), 4, 3, "3"},
           {PvpDecisionDescription::Enum(), 2, 1, "greet"},
       }) {
    EXPECT_EQ(registry.Count(), count) << id;
    ASSERT_TRUE(registry.TryFromIndex(index)) << id;
    EXPECT_EQ(registry.TryFromIndex(index)->Id(), id);
  }
}

TEST(ChatLeagues, HaveTheirPlaces) {
  const ChatLeagues& leagues = ChatLeagueDescription::Enum();
  EXPECT_EQ(leagues.Count(), 51);
  for (const auto& [index, id, minScore, maxScore] :
       {std::tuple(0, "League_0_7", 0L, 7L), std::tuple(8, "League_63_70", 63L, 70L),
        std::tuple(9, "League_71_100", 71L, 100L), std::tuple(10, "League_101_110", 101L, 110L),
        std::tuple(49, "League_491_500", 491L, 500L), std::tuple(50, "League_LAST", 501L, MaxLong)}) {
    EXPECT_EQ(leagues[index].Id(), id);
    EXPECT_EQ(leagues[index].MinScore, minScore);
    EXPECT_EQ(leagues[index].MaxScore, maxScore);
  }
}

}  // namespace
}  // namespace Zendrik::Shared
