/*
 * Fills, copies and searches the records of an encounter. Copying goes from the top down: a result
 * copies its two sides, and each side its user info, decision and character. PvpCombatProcessor
 * asks these records which side is the player's own, what each side decided and how much power it
 * has.
 */
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"

namespace Zendrik::Shared {

void PvpCounterData::SetData(std::optional<std::string> id, std::int64_t amount) {
  Id.SetValue(std::move(id));
  Amount.SetValue(amount);
}

void PvpEquipmentData::SetData(std::optional<std::string> id, int gradeIntervalIndex) {
  Id.SetValue(std::move(id));
  GradeIntervalIndex.SetValue(gradeIntervalIndex);
}

std::int64_t PvpUserInfo::GetStat(std::string_view id) const {
  for (const PvpStatData& stat : Stats) {
    // A stat without an id never matches. If an id occurs twice, the first entry counts.
    if (stat.Id.Value() == id) return stat.Amount.Value();
  }
  throw Framework::KeyNotFoundError(fmt::format("Player {} has no stat '{}'", UserInfo.PublicId.Value(), id));
}

// This record must be new, so its lists are still empty.
void PvpUserInfo::Set(const PvpUserInfo& other) {
  UserInfo.Set(other.UserInfo);
  CustomizeData.SetValue(other.CustomizeData.Value());
  // A second call would append to the lists, and GetStat would still find the older entry.
  for (const auto& counter : other.Counters) Counters.Add().SetData(counter.Id.Value(), counter.Amount.Value());
  for (const auto& stat : other.Stats) Stats.Add().SetData(stat.Id.Value(), stat.Amount.Value());
  for (const auto& item : other.Equipments) Equipments.Add().SetData(item.Id.Value(), item.GradeIntervalIndex.Value());
}

bool UserPvpResultData::IsDecision(const PvpDecisionDescription& decision) const {
  // Without this check, a missing decision would pass for one that differs from `decision`.
  if (!Decision.Value()) throw Framework::InvalidOperationError("A side of the PvP has made no decision");
  // This compares addresses, so `decision` must be the item from the Enum itself, not a copy.
  return Decision.Value() == &decision;
}

void UserPvpResultData::Set(const UserPvpResultData& other) {
  UserInfo.Set(other.UserInfo);
  Decision.SetValue(other.Decision.Value());
  CharacterData.Set(other.CharacterData);
}

std::pair<UserPvpResultData&, UserPvpResultData&> PvpCombatResultData::GetUsersData(std::int64_t selfPublicId) {
  // The id must belong to one of the sides, since with any other id the second side counts as the
  // player's own. If the sides have the ids 7 and 9, then 9 returns the second side first.
  const bool isSelfFirst = FirstUserData.UserInfo.UserInfo.PublicId.Value() == selfPublicId;
  if (isSelfFirst) return {FirstUserData, SecondUserData};
  return {SecondUserData, FirstUserData};
}

const UserPvpResultData& PvpCombatResultData::GetEnemyData(std::int64_t selfPublicId) const {
  // This must stay the same test as in GetUsersData, or the two could disagree about who the enemy
  // is.
  const bool isSelfFirst = FirstUserData.UserInfo.UserInfo.PublicId.Value() == selfPublicId;
  return isSelfFirst ? SecondUserData : FirstUserData;
}

void PvpCombatResultData::Set(const PvpCombatResultData& other) {
  FirstUserData.Set(other.FirstUserData);
  SecondUserData.Set(other.SecondUserData);
  // A fight calculated from the copy needs the same seed to end in the same way.
  Seed.SetValue(other.Seed.Value());
}

}  // namespace Zendrik::Shared
