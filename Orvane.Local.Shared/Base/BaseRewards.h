#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Upgrades a building: {"building_grade": ["base_1_1_0", 1]} raises it by one grade. A negative number lowers it. The
// building stops at its first or last grade.
struct BuildingGradeReward : Reward {
  struct Result : IAwardResult {
    Result(const BuildingDescription& building, int grade) : Building(building), Grade(grade) {}

    const BuildingDescription& Building;
    int Grade;  // by how many grades the building was to change, even if it has stopped earlier
  };

  std::string Building;
  AmountPointer Grade;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuildingGradeReward> fields);
};

// This doesn't check whether the building has such a grade.
struct BuildingSetGradeReward : Reward {
  struct Result : IAwardResult {
    Result(const BuildingDescription& building, int grade) : Building(building), Grade(grade) {}

    const BuildingDescription& Building;
    int Grade;
  };

  std::string Building;
  AmountPointer Grade;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuildingSetGradeReward> fields);
};

// Repairs one of the player's chests.
struct BuilderRepairReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  const RaidChestDescription* Chest = nullptr;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<BuilderRepairReward> fields);
};

// Clears DamagedBuilder, the base that raids have damaged, if all chests are repaired.
struct ResetDamagedBuilderDataReward : Singleton<ResetDamagedBuilderDataReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// Makes another base the player's current one. If the player has finished the base that they leave, it becomes the last
// completed base: raids can damage it as long as the new base has no finished stage.
struct SetCurrentBuilderReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const BuilderDescription& builder) : Builder(builder) {}

    const BuilderDescription& Builder;
  };

  std::string Builder;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetCurrentBuilderReward> fields);
};

// Remembers that the player has entered their current base, so that the client welcomes them there only once.
struct SetCurrentBuilderSeenReward : Singleton<SetCurrentBuilderSeenReward, Reward> {
  struct Result : IAwardResult {
    explicit Result(const Shared::BuilderDescription& builderDescription) : BuilderDescription(builderDescription) {}

    const Shared::BuilderDescription& BuilderDescription;
  };

  AwardResult Award(IUser& user) const override;
};

// Gives the player the gifts of the people who live in the base. Each upgrade of a building earns a point, and a gift
// costs 12 points (ActivationPoints), for example. So a player with 30 points gets two gifts.
//
// Reward must also take these points off. If it doesn't, Award throws an InvalidOperationError after 1000 gifts.
struct CollectionNpcsAllReward : Reward {
  struct Result : IAwardResult {
    OrderedMap<std::string, std::int64_t> CounterAmounts;  // what all the gifts together have added to each counter
  };

  AmountPointer ActivationPoints;
  AmountPointer CompletePoints;
  RewardPointer Reward;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CollectionNpcsAllReward> fields);
};

}  // namespace Zendrik::Shared
