/*
 * Copies or clears what others see of a player field by field, through SetValue, so the data
 * objects themselves stay in place.
 */
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Shared {

// Missing fields are copied as missing, so a source without a clan has the same effect as Reset.
void ClanSmallInfoData::Set(const ClanSmallInfoData& clan) {
  Id.SetValue(clan.Id.Value());
  Name.SetValue(clan.Name.Value());
  Tag.SetValue(clan.Tag.Value());
}

void ClanSmallInfoData::Reset() {
  Id.SetValue(std::nullopt);
  Name.SetValue(std::nullopt);
  Tag.SetValue(std::nullopt);
}

void UserInfoData::Set(std::optional<std::string> name, std::optional<std::string> avatar, std::int64_t powerScore) {
  Name.SetValue(std::move(name));
  Avatar.SetValue(std::move(avatar));
  PowerScore.SetValue(powerScore);
}

void UserInfoData::Set(const UserInfoData& user) {
  PublicId.SetValue(user.PublicId.Value());
  Name.SetValue(user.Name.Value());
  Avatar.SetValue(user.Avatar.Value());
  Clan.Set(user.Clan);
  PowerScore.SetValue(user.PowerScore.Value());
}

void UserInfoData::Reset() {
  // 0 is the lowest value that PublicId's range allows, as it is for PowerScore.
  PublicId.SetValue(0);
  Name.SetValue(std::nullopt);
  Avatar.SetValue("");
  PowerScore.SetValue(0);
  Clan.Reset();
}

}  // namespace Zendrik::Shared
