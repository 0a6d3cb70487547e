#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Moves a building by some grades, no further than it has any.
struct BuildingGradeReward : Reward {
  struct Result : IAwardResult {
    Result(const BuildingDescription& building, int grade) : Building(building), Grade(grade) {}

    const BuildingDescription& Building;
    int Grade;  // the step that was asked for
  };

  std::string Building;
  AmountPointer Grade;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<BuildingGradeReward> fields);
};

// Stores a grade index as it is: the configuration keeps to those that the building has.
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

// Undoes what raids did to one chest.
struct BuilderRepairReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  const RaidChestDescription* Chest = nullptr;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<BuilderRepairReward> fields);
};

// Forgets which builder was damaged, once no chest is.
struct ResetDamagedBuilderDataReward : Singleton<ResetDamagedBuilderDataReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// The builder that was current becomes the last completed one, if it is complete.
struct SetCurrentBuilderReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const BuilderDescription& builder) : Builder(builder) {}

    const BuilderDescription& Builder;
  };

  std::string Builder;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetCurrentBuilderReward> fields);
};

struct SetCurrentBuilderSeenReward : Singleton<SetCurrentBuilderSeenReward, Reward> {
  struct Result : IAwardResult {
    explicit Result(const Shared::BuilderDescription& builderDescription) : BuilderDescription(builderDescription) {}

    const Shared::BuilderDescription& BuilderDescription;
  };

  AwardResult Award(IUser& user) const override;
};

// Awards its reward again and again while CompletePoints reach ActivationPoints; the reward is to end that.
struct CollectionNpcsAllReward : Reward {
  struct Result : IAwardResult {
    OrderedMap<std::string, std::int64_t> CounterAmounts;  // what all the rounds gave, by counter
  };

  AmountPointer ActivationPoints;
  AmountPointer CompletePoints;
  RewardPointer Reward;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<CollectionNpcsAllReward> fields);
};

}  // namespace Zendrik::Shared
