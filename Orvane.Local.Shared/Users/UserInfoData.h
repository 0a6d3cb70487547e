#pragma once

#include <optional>
#include <string>

#include "Orvane.Local.Shared/Users/IdsAndNames.h"

namespace Zendrik::Shared {

// If the player has no clan, all fields are missing.
struct ClanSmallInfoData : CompositeData {
  PrivateId Id{*this, "id"};
  ClanName Name{*this, "name"};
  ClanTag Tag{*this, "tag"};

  void Set(const ClanSmallInfoData& clan);
  void Reset();
};

// What others see of a player.
struct UserInfoData : CompositeData {
  LongData PublicId{*this, "public_id", 0, MaxLong};
  UserName Name{*this, "name"};
  UserAvatar Avatar{*this, "avatar"};
  Child<ClanSmallInfoData> Clan{*this, "clan"};
  LongData PowerScore{*this, "power_score", 0, MaxLong};

  // The id and the clan stay as they are.
  void Set(std::optional<std::string> name, std::optional<std::string> avatar, std::int64_t powerScore);
  void Set(const UserInfoData& user);
  void Reset();
};

}  // namespace Zendrik::Shared
