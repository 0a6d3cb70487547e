#pragma once

#include <optional>
#include <string>

#include "Orvane.Local.Shared/Users/IdsAndNames.h"

namespace Zendrik::Shared {

// The clan on a player's card; all of it is missing for a player without a clan.
struct ClanSmallInfoData : CompositeData {
  PrivateId Id{*this, "id"};
  ClanName Name{*this, "name"};
  ClanTag Tag{*this, "tag"};

  void Set(const ClanSmallInfoData& clan);
  void Reset();
};

// A player's card, as others see it.
struct UserInfoData : CompositeData {
  LongData PublicId{*this, "public_id", 0, MaxLong};
  UserName Name{*this, "name"};
  UserAvatar Avatar{*this, "avatar"};
  Child<ClanSmallInfoData> Clan{*this, "clan"};
  LongData PowerScore{*this, "power_score", 0, MaxLong};

  // Leaves the id and the clan as they are.
  void Set(std::optional<std::string> name, std::optional<std::string> avatar, std::int64_t powerScore);
  void Set(const UserInfoData& user);
  // Nobody's card. Its avatar is empty, not missing.
  void Reset();
};

}  // namespace Zendrik::Shared
