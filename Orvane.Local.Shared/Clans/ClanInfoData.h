#pragma once

#include "Orvane.Local.Shared/Clans/ClanRules.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"

namespace Zendrik::Shared {

// A clan as lists and search results show it.
struct ClanInfoData : CompositeData {
  PrivateId Id{*this, "i"};
  ClanName Name{*this, "n"};
  ClanTag Tag{*this, "t"};
  StringData Icon{*this, "ic", 255};
  ReferenceData<ClanJoinDescription> JoinType{*this, "j", ClanJoinDescription::Enum()};
  ReferenceData<ClanLanguageDescription> Language{*this, "l", ClanLanguageDescription::Enum()};
  // Every clan has at least one member. The value is 0 only until this record has been filled in.
  IntData MembersCount{*this, "m", 1, ClanDescription::MemberSlots, 0};
  LongData Rating{*this, "r", 0, MaxLong};
};

// The settings of a clan, which its leader can change.
struct ClanFieldsData : CompositeData {
  ReferenceMapData<ClanFieldDescription, StringData> Values{
      *this, "values", ClanFieldDescription::Enum(),
      [](const ClanFieldDescription& field) { return StringData(field.MaxLength); }};
  ReferenceData<ClanJoinDescription> JoinType{*this, "join_type", ClanJoinDescription::Enum()};
  ReferenceData<ClanLanguageDescription> Language{*this, "language", ClanLanguageDescription::Enum()};
};

}  // namespace Zendrik::Shared
