#pragma once

#include "Orvane.Local.Shared/Clans/ClanRules.h"
#include "Orvane.Local.Shared/Replication/CompositeDataContainer.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"

// The news of the player's clan: who has joined or left, and what was changed. Each kind of news has a type of its own.
// The game has no clans yet; see ClanRules.h.
namespace Zendrik::Shared {

struct ClanHistoryItemData : CompositeData {
  LongData Id{*this, "id", 0, MaxLong};
  LongData Ts{*this, "ts", 0, MaxLong};
};

struct ClanCreatedHistoryData : ClanHistoryItemData {};

struct UserHistoryData : ClanHistoryItemData {
  UserName Name{*this, "user_name"};
};
struct UserAddedHistoryData : UserHistoryData {};
struct UserLeftHistoryData : UserHistoryData {};
struct UserKickedHistoryData : UserHistoryData {};
struct UserRankChangedHistoryData : UserHistoryData {
  ReferenceData<ClanRankDescription> Rank{*this, "rank", ClanRankDescription::Enum()};
};

struct DailyMessageChangedHistoryData : ClanHistoryItemData {};

// Says that a text of the clan was changed, such as its name.
struct FieldChangedHistoryData : ClanHistoryItemData {
  ReferenceData<ClanFieldDescription> Field{*this, "field", ClanFieldDescription::Enum()};
  StringData OldValue{*this, "old_value"};
  StringData NewValue{*this, "new_value"};
};
struct JoinTypeChangedHistoryData : ClanHistoryItemData {
  ReferenceData<ClanJoinDescription> OldValue{*this, "old_value", ClanJoinDescription::Enum()};
  ReferenceData<ClanJoinDescription> NewValue{*this, "new_value", ClanJoinDescription::Enum()};
};
struct LanguageChangedHistoryData : ClanHistoryItemData {
  ReferenceData<ClanLanguageDescription> OldValue{*this, "old_value", ClanLanguageDescription::Enum()};
  ReferenceData<ClanLanguageDescription> NewValue{*this, "new_value", ClanLanguageDescription::Enum()};
};

using ClanHistoryItemContainer =
    CompositeDataContainer<ClanHistoryItemData, ClanCreatedHistoryData, UserAddedHistoryData, UserLeftHistoryData,
                           UserKickedHistoryData, UserRankChangedHistoryData, DailyMessageChangedHistoryData,
                           FieldChangedHistoryData, JoinTypeChangedHistoryData, LanguageChangedHistoryData>;

struct ClanHistoryEventData : ListData<ClanHistoryItemContainer> {
  ClanHistoryEventData() : ListData(255) {}
};

}  // namespace Zendrik::Shared
