#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "Orvane.Local.Shared/Combats/CombatCharacterData.h"
#include "Orvane.Local.Shared/Pvp/PvpDecisions.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

// What the server tells about encounters: two players meet, each decides to attack or to greet, and they may fight.
namespace Zendrik::Shared {

struct PvpCounterData : CompositeData {
  StringData Id{*this, "id"};
  LongData Amount{*this, "amount", MinLong, MaxLong};

  void SetData(std::optional<std::string> id, std::int64_t amount);
};
struct PvpStatData : PvpCounterData {};

// GradeIntervalIndex says how the piece of equipment looks.
struct PvpEquipmentData : CompositeData {
  StringData Id{*this, "id"};
  IntData GradeIntervalIndex{*this, "grade_interval_index", MinInt, MaxInt};

  void SetData(std::optional<std::string> id, int gradeIntervalIndex);
};

struct PvpUserInfo : CompositeData {
  Child<UserInfoData> UserInfo{*this, "user_info"};
  ByteArrayData CustomizeData{*this, "customize_data", MaxInt};
  ListData<PvpCounterData> Counters{*this, "counters", MaxInt};
  ListData<PvpStatData> Stats{*this, "stats", MaxInt};
  ListData<PvpEquipmentData> Equipments{*this, "equipments", MaxInt};

  // Throws a KeyNotFoundError if the server hasn't sent this stat.
  std::int64_t GetStat(std::string_view id) const;
  // This record must be new: the copies are added to its lists.
  void Set(const PvpUserInfo& other);
};

struct PvpStateData : CompositeData {
  enum class PvpState { None, SearchOpponent, WaitForPlayerReady, MakingDecision, MakingDecisionSpeedUp, Calculating };

  IntData StateData{*this, "state", 0, 5};
  LongData Timer{*this, "timer", 0, MaxLong};  // how many milliseconds are left for the decision

  PvpState State() const { return PvpState(StateData.Value()); }
};

// The player's current encounter.
struct PvpCombatClientData : CompositeData {
  Child<PvpStateData> State{*this, "state"};
  Child<PvpUserInfo> Opponent{*this, "opponent"};
  LongData AwaitFoundTime{*this, "await_found_time", 0, MaxLong};
};

// One side of an encounter that is over.
struct UserPvpResultData : CompositeData {
  Child<PvpUserInfo> UserInfo{*this, "user_info"};
  Child<CombatCharacterData> CharacterData{*this, "character_data"};
  ReferenceData<PvpDecisionDescription> Decision{*this, "decision", PvpDecisionDescription::Enum()};

  // Throws an InvalidOperationError if this side hasn't made a decision.
  bool IsDecision(const PvpDecisionDescription& decision) const;
  void Set(const UserPvpResultData& other);
};

// This doesn't say who has won: the client of each side works that out, with the same seed.
struct PvpCombatResultData : CompositeData {
  Child<UserPvpResultData> FirstUserData{*this, "first_user_data"};
  Child<UserPvpResultData> SecondUserData{*this, "second_user_data"};
  LongData Seed{*this, "seed", MinLong, MaxLong};

  // Returns the player's own side first. `selfPublicId` is the player's PublicId.
  std::pair<UserPvpResultData&, UserPvpResultData&> GetUsersData(std::int64_t selfPublicId);
  const UserPvpResultData& GetEnemyData(std::int64_t selfPublicId) const;
  // This record must be new. It can be kept when the server removes the original.
  void Set(const PvpCombatResultData& other);
};

}  // namespace Zendrik::Shared
