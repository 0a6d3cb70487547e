#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "Orvane.Local.Shared/Combats/CombatCharacterData.h"
#include "Orvane.Local.Shared/Pvp/PvpDecisions.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

// What the server writes about PvP encounters.
namespace Zendrik::Shared {

struct PvpCounterData : CompositeData {
  StringData Id{*this, "id"};
  LongData Amount{*this, "amount", MinLong, MaxLong};

  void SetData(std::optional<std::string> id, std::int64_t amount);
};
struct PvpStatData : PvpCounterData {};

struct PvpEquipmentData : CompositeData {
  StringData Id{*this, "id"};
  IntData GradeIntervalIndex{*this, "grade_interval_index", MinInt, MaxInt};

  void SetData(std::optional<std::string> id, int gradeIntervalIndex);
};

// One of the two who meet.
struct PvpUserInfo : CompositeData {
  Child<UserInfoData> UserInfo{*this, "user_info"};
  ByteArrayData CustomizeData{*this, "customize_data", MaxInt};
  ListData<PvpCounterData> Counters{*this, "counters", MaxInt};
  ListData<PvpStatData> Stats{*this, "stats", MaxInt};
  ListData<PvpEquipmentData> Equipments{*this, "equipments", MaxInt};

  // Without such a stat: KeyNotFoundError.
  std::int64_t GetStat(std::string_view id) const;
  // For a new record: the lists are appended to.
  void Set(const PvpUserInfo& other);
};

struct PvpStateData : CompositeData {
  enum class PvpState { None, SearchOpponent, WaitForPlayerReady, MakingDecision, MakingDecisionSpeedUp, Calculating };

  IntData StateData{*this, "state", 0, 5};
  LongData Timer{*this, "timer", 0, MaxLong};  // the time for the decision

  PvpState State() const { return PvpState(StateData.Value()); }
};

// The encounter under way.
struct PvpCombatClientData : CompositeData {
  Child<PvpStateData> State{*this, "state"};
  Child<PvpUserInfo> Opponent{*this, "opponent"};
  LongData AwaitFoundTime{*this, "await_found_time", 0, MaxLong};
};

struct UserPvpResultData : CompositeData {
  Child<PvpUserInfo> UserInfo{*this, "user_info"};
  Child<CombatCharacterData> CharacterData{*this, "character_data"};
  ReferenceData<PvpDecisionDescription> Decision{*this, "decision", PvpDecisionDescription::Enum()};

  // A side without a decision throws an InvalidOperationError.
  bool IsDecision(const PvpDecisionDescription& decision) const;
  void Set(const UserPvpResultData& other);
};

// A finished encounter, from which each side works out the outcome.
struct PvpCombatResultData : CompositeData {
  Child<UserPvpResultData> FirstUserData{*this, "first_user_data"};
  Child<UserPvpResultData> SecondUserData{*this, "second_user_data"};
  LongData Seed{*this, "seed", MinLong, MaxLong};

  // The own side, then the other. The second is the own unless the first has this id.
  std::pair<UserPvpResultData&, UserPvpResultData&> GetUsersData(std::int64_t selfPublicId);
  const UserPvpResultData& GetEnemyData(std::int64_t selfPublicId) const;
  // Makes a new record a copy, to keep when the server's own may go.
  void Set(const PvpCombatResultData& other);
};

}  // namespace Zendrik::Shared
